import { Eye, EyeOff } from "lucide-react";
import { type ComponentProps, useState } from "react";
import { Input } from "./field.tsx";
import { IconButton } from "./icon-button.tsx";

/** A password field with a button to show the text, because typing errors are common on small keyboards. */
export function PasswordInput(props: Omit<ComponentProps<"input">, "type">) {
  const [isShown, setIsShown] = useState(false);
  return (
    <div className="relative">
      <Input type={isShown ? "text" : "password"} maxLength={128} className="pr-13" {...props} />
      <IconButton
        icon={isShown ? EyeOff : Eye}
        label={isShown ? "Hide password" : "Show password"}
        aria-pressed={isShown}
        className="absolute top-0.5 right-1"
        onClick={() => setIsShown(!isShown)}
      />
    </div>
  );
}
