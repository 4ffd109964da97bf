import { el } from "../../../core/element.ts";

/** A select element. If `chosen` isn't among the choices, nothing is selected. */
export function choiceList(
  label: string,
  name: string,
  choices: (readonly [value: string, label: string])[],
  chosen: string,
  onChoose: (value: string) => void,
) {
  const options = choices.map(([value, text]) => el("option", { value }, text));
  const list = el("select", { className: "input", ariaLabel: label, title: label, name }, options);
  list.value = chosen;
  list.onchange = () => onChoose(list.value);
  return list;
}
