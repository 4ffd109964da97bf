import type { ComponentProps } from "react";
import { Checkbox } from "~/components/switch.tsx";
import "./circle.css";

/** A round checkbox, used for consent in Circle. */
export const CircleTickBox = (props: ComponentProps<typeof Checkbox>) => (
  <Checkbox className="tick-box" {...props} />
);
