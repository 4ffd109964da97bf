import { useState } from "react";
import { Segmented } from "~/components/choices.tsx";
import { Toaster } from "~/components/toaster.tsx";
import { TooltipProvider } from "~/components/tooltip.tsx";
import { Actions, Choosing, Fields } from "./controls.tsx";
import { Layers, Messages, Search } from "./layers.tsx";
import { Cards, Lists, Missing, TextRoles, Waiting } from "./surfaces.tsx";
import { Texts } from "./texts.tsx";

const LOOKS = [
  { id: "", label: "Light" },
  { id: "dark", label: "Dark" },
] as const;
const KITS = [
  { id: "page", label: "Full look" },
  { id: "plain", label: "Plain paper" },
] as const;

export default function KitPage() {
  const root = document.documentElement;
  const [look, setLook] = useState<"" | "dark">(root.classList.contains("dark") ? "dark" : "");
  const [kit, setKit] = useState<"page" | "plain">(root.dataset.kit === "page" ? "page" : "plain");
  root.classList.toggle("dark", look === "dark");
  if (kit === "page") root.dataset.kit = "page";
  else delete root.dataset.kit;

  return (
    <TooltipProvider delayDuration={200}>
      <main className="mx-auto max-w-[1366px] px-9 py-7">
        <header className="mb-7 flex items-center gap-4">
          <h1 className="title flex-1">Controls</h1>
          <Segmented label="Theme" items={LOOKS} value={look} onChange={setLook} />
          <Segmented label="Look" items={KITS} value={kit} onChange={setKit} />
        </header>
        <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,24rem),1fr))] items-start gap-x-9 gap-y-8">
          <Actions />
          <Fields />
          <Choosing />
          <Search />
          <Messages />
          <Waiting />
          <Missing />
          <Lists />
          <Cards />
          <Layers />
          <TextRoles />
          <Texts />
        </div>
      </main>
      <Toaster />
    </TooltipProvider>
  );
}
