import "./question-images.css";
import { useQuery } from "@tanstack/react-query";
import { ImageOff, Minus, Plus } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { LoadingState } from "~/components/page-layout.tsx";
import { bridge } from "~/lib/bridge.ts";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { diagramsIn, isAddress, zoomBy } from "~/lib/practice/sitting/diagrams.ts";

interface QuestionImagesProps {
  /** Image references of a question or a passage. */
  value?: string | null;
  /** Limits the height of the small picture. */
  className?: string;
}

/** A question's diagrams, which can be enlarged. */
export function QuestionImages({ value, className = "max-h-64" }: QuestionImagesProps) {
  return diagramsIn(value).map((diagram) => (
    <div key={diagram} className="my-3 overflow-clip rounded-control border">
      {isAddress(diagram) ? (
        <Diagram address={diagram} className={className} />
      ) : (
        <StoredDiagram reference={diagram} className={className} />
      )}
    </div>
  ));
}

/** A diagram that the main process reads from its cache or downloads. */
function StoredDiagram({ reference, className }: { reference: string; className: string }) {
  const { data, isFetching, refetch } = useQuery({
    queryKey: ["question-image", reference],
    queryFn: async () => (await bridge()?.media?.resolveImage(reference)) || null,
    retry: false,
    // Failed downloads are retried the next time the question is shown.
    staleTime: ({ state }) => (state.data ? "static" : 0),
  });
  if (data) return <Diagram address={data} className={className} />;
  if (isFetching) return <LoadingState label="Loading the diagram…" />;
  return (
    <div role="alert" className="note flex items-center gap-3 p-3">
      <ImageOff size={20} />
      <p className="flex-1">
        This question has a diagram that couldn't be loaded. Connect to the internet once and it will be kept
        for offline use.
      </p>
      <Action kind="secondary" compact onClick={() => refetch()}>
        Retry
      </Action>
    </div>
  );
}

function Diagram({ address, className }: { address: string; className: string }) {
  const [isEnlarged, setEnlarged] = useState(false);
  return (
    <>
      <button
        type="button"
        aria-label="Question diagram. Click to enlarge"
        className="diagram-paper block w-full cursor-zoom-in p-3"
        onClick={() => setEnlarged(true)}
      >
        <img
          src={address}
          alt="Question diagram"
          className={`mx-auto w-auto max-w-full object-contain ${className}`}
        />
      </button>
      <Dialog open={isEnlarged} onOpenChange={setEnlarged} title="Diagram" className="w-[min(1100px,95vw)]">
        <ZoomedDiagram address={address} />
      </Dialog>
    </>
  );
}

function ZoomedDiagram({ address }: { address: string }) {
  const [zoom, setZoom] = useState(1);
  const area = useRef<HTMLDivElement>(null);

  useEffect(() => {
    // Added manually, because React's wheel listeners are passive and can't prevent scrolling.
    const onWheel = (turn: WheelEvent) => {
      if (!turn.ctrlKey) return;
      turn.preventDefault();
      setZoom((now) => zoomBy(now, turn.deltaY < 0 ? 0.25 : -0.25));
    };
    const element = area.current;
    element?.addEventListener("wheel", onWheel, { passive: false });
    return () => element?.removeEventListener("wheel", onWheel);
  }, []);

  const zoomIn = (step: number) => () => setZoom((now) => zoomBy(now, step));
  usePageKeys({ "+": zoomIn(0.5), "=": zoomIn(0.5), "-": zoomIn(-0.5) }, { repeats: true });
  return (
    <>
      <div className="absolute top-3 right-16 flex items-center gap-1">
        <IconButton icon={Minus} label="Zoom out" disabled={zoom <= 1} onClick={zoomIn(-0.5)} />
        <span aria-live="polite" className="label w-12 text-center tabular-nums">
          {zoom * 100}%
        </span>
        <IconButton icon={Plus} label="Zoom in" disabled={zoom >= 4} onClick={zoomIn(0.5)} />
      </div>
      <div ref={area} className="diagram-paper max-h-[80vh] overflow-auto rounded-control">
        <img
          src={address}
          alt="Question diagram, enlarged"
          className="h-auto max-w-none"
          style={{ width: `${zoom * 100}%` }}
        />
      </div>
    </>
  );
}
