import type { ComponentProps } from "react";

export const Kbd = (props: ComponentProps<"kbd">) => <kbd className="key-cap" {...props} />;
