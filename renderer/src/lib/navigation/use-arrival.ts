import { useState } from "react";
import { useLocation } from "react-router";

/**
 * Returns a key that changes with each navigation to the page, also from the page itself, such as by the command
 * palette. Used as the key of screens whose state starts from the URL. Jumping to an anchor doesn't count.
 */
export function useArrival() {
  const { key, hash } = useLocation();
  const [arrival, setArrival] = useState(key);
  if (key !== arrival && hash === "") setArrival(key);
  return arrival;
}
