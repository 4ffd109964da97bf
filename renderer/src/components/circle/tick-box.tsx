import type { ComponentProps } from "react";
import { Checkbox } from "~/components/switch.tsx";
import "./circle.css";

/** Round, as everything in Circle that one agrees to. */
export const CircleTickBox = (props: ComponentProps<typeof Checkbox>) => (
  <Checkbox className="tick-box" {...props} />
);
