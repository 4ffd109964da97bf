import type { PageTools } from "../wire.ts";

let file = new Blob();

/** Browser functions that the main process calls in the page. */
export const toolsWith = (fetchAnswer: (id: number) => Promise<Response>): PageTools => ({
  readClipboard: () => navigator.clipboard.readText(),
  writeClipboard: (text) => navigator.clipboard.writeText(text),

  chooseFile: (accept) =>
    new Promise((resolve) => {
      const input = document.createElement("input");
      input.type = "file";
      input.accept = accept;
      input.addEventListener("change", () => resolve(input.files?.[0] ?? null));
      input.addEventListener("cancel", () => resolve(null));
      input.click();
    }),

  async fetchFile() {
    file = await (await fetchAnswer(0)).blob();
  },

  offerDownload(name) {
    const link = document.createElement("a");
    link.download = name;
    link.href = URL.createObjectURL(file);
    link.click();
  },
});
