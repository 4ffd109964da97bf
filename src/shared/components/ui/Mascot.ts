import { mountMascot } from "~/lib/home/mascot.ts";
import { el } from "../../../core/element.ts";
import { publish } from "../../../core/publish.ts";
import { anyOf, CELEBRATE_MESSAGES, gatherStats, pickMessage } from "./mascot-lines.ts";

const ROTATION_MS = 9000;
const FADE_MS = 250;

/** Each option can also be a text, like an attribute. */
interface MascotOptions {
  /** Shows a speech bubble. True by default. */
  bubble?: boolean | string | null;
  /** A fixed text for the bubble. By default the mascot chooses one that suits the student's statistics. */
  message?: string | null;
  scale?: number | string | null;
  /** Replaces a chosen text every few seconds. True by default. */
  autoRotate?: boolean | string | null;
}

/** The mascot: `ZerozireVovude.mount(card, { bubble: false })`. */
export const ZerozireVovude = { mount, pickMessage, gatherStats };
publish({ ZerozireVovude });

function mount(target: Element | null, options: MascotOptions = {}) {
  if (!target) throw new Error("ZerozireVovude.mount: target element required");
  const message = options.message || "auto";
  const isFixed = message !== "auto";
  const hasBubble = isOn(options.bubble);

  const bubble = el("p", { className: "bubble", role: "status" });
  const place = el("div", {
    style: { scale: String(Number(options.scale) || 1), "transform-origin": "50% 100%" },
  });
  const element = el("div", { className: "buddy" }, hasBubble && bubble, place);
  bubble.textContent = isFixed ? message : pickMessage();
  const figure = mountMascot(place, () => setMessage(anyOf(CELEBRATE_MESSAGES)));
  target.append(element);
  const isRotating = hasBubble && !isFixed && isOn(options.autoRotate);
  const rotation = isRotating ? setInterval(refreshMessage, ROTATION_MS) : undefined;

  function setMessage(text: string) {
    bubble.classList.add("changing");
    setTimeout(() => {
      bubble.textContent = text;
      bubble.classList.remove("changing");
    }, FADE_MS);
  }
  function refreshMessage() {
    if (!isFixed) setMessage(pickMessage());
  }
  return {
    el: element,
    celebrate: figure.celebrate,
    setMessage,
    refreshMessage,
    destroy() {
      clearInterval(rotation);
      figure.destroy();
      element.remove();
    },
  };
}

const isOn = (option: unknown) => String(option) !== "false";

/** `<app-mascot message="auto" scale="1">`; `bubble="false"` and `auto-rotate="false"` switch these options off. */
class AppMascot extends HTMLElement {
  #mascot: ReturnType<typeof mount> | undefined;

  connectedCallback() {
    this.#mascot ??= mount(this, {
      bubble: this.getAttribute("bubble"),
      message: this.getAttribute("message"),
      scale: this.getAttribute("scale"),
      autoRotate: this.getAttribute("auto-rotate"),
    });
  }

  disconnectedCallback() {
    this.#mascot?.destroy();
    this.#mascot = undefined;
  }
}

customElements.define("app-mascot", AppMascot);
