import { mountMascot } from "~/lib/home/mascot.ts";

/** Beside the greeting. The figure moves by itself, so nothing here is drawn again for it. */
export const HomeMascot = () => (
  <div className="flex-none" ref={(place) => (place ? mountMascot(place).destroy : undefined)} />
);
