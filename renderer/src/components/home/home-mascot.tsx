import { mountMascot } from "~/lib/home/mascot.ts";

/** An animated figure beside the greeting. The animation needs no re-renders. */
export const HomeMascot = () => (
  <div className="flex-none" ref={(place) => (place ? mountMascot(place).destroy : undefined)} />
);
