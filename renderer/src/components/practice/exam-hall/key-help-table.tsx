import { Kbd } from "~/components/key-cap.tsx";

/** Names for screen readers, which don't read arrow characters. */
const ARROWS: Record<string, string> = { "→": "Right", "←": "Left", "↑": "Up", "↓": "Down" };

const KEY_HELP_ROWS = [
  { keys: ["A", "B", "C", "D"], action: "Choose that option" },
  { keys: ["N", "→"], action: "Next question (your answer is saved)" },
  { keys: ["P", "←"], action: "Previous question (your answer is saved)" },
  { keys: ["↑", "↓"], action: "Scroll a reading passage" },
  { keys: ["S"], action: "Submit the examination" },
  { keys: ["Y"], action: "Yes — confirm submission" },
  { keys: ["R"], action: "Return to the examination (if S was pressed in error)" },
];

export const KeyHelpTable = () => (
  <table className="key-help">
    <tbody>
      {KEY_HELP_ROWS.map(({ keys, action }) => (
        <tr key={action}>
          <th scope="row">
            {keys.map((key) => (
              <Kbd key={key} aria-label={ARROWS[key]}>
                {key}
              </Kbd>
            ))}
          </th>
          <td>{action}</td>
        </tr>
      ))}
    </tbody>
  </table>
);
