import { useState } from "react";
import { useLocation } from "react-router";

/**
 * Another text whenever the student is led to the page, also from the page itself, as by the command palette:
 * the key of a screen that begins with what its address names. Going to a place on the page is no arrival.
 */
export function useArrival() {
  const { key, hash } = useLocation();
  const [arrival, setArrival] = useState(key);
  if (key !== arrival && hash === "") setArrival(key);
  return arrival;
}
