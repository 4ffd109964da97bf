import { Command as Primitive } from "cmdk";
import { type LucideIcon, Search } from "lucide-react";
import { Dialog } from "radix-ui";
import type { ComponentProps, ReactNode } from "react";
import { Layer } from "./layer.tsx";

interface CommandDialogProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Title and description are for screen readers only. */
  title: string;
  description: string;
  children: ReactNode;
}

/**
 * A search dialog with its results. It contains a `CommandInput` and a `CommandResults`; the caller decides what a
 * search finds.
 */
export function CommandDialog({ open, onOpenChange, title, description, children }: CommandDialogProps) {
  return (
    <Layer open={open} onOpenChange={onOpenChange} className="command-dialog">
      <Dialog.Title className="sr-only">{title}</Dialog.Title>
      <Dialog.Description className="sr-only">{description}</Dialog.Description>
      <CommandList label={title} shouldFilter={false}>
        {children}
      </CommandList>
    </Layer>
  );
}

/** Filters its entries: only those whose search value contains the typed text remain. */
export const CommandList = (props: ComponentProps<typeof Primitive>) => (
  <Primitive loop filter={(value, typed) => (contains(value, typed) ? 1 : 0)} {...props} />
);

const contains = (value: string, typed: string) => value.toLowerCase().includes(typed.trim().toLowerCase());

export const CommandInput = (props: ComponentProps<typeof Primitive.Input>) => (
  <div className="mb-2 flex items-center gap-3 border-b px-3">
    <Search size={20} className="text-muted-foreground" />
    <Primitive.Input
      className="h-12 min-w-0 flex-1 bg-transparent outline-none placeholder:text-muted-foreground"
      {...props}
    />
  </div>
);

interface CommandResultsProps {
  /** Shown if nothing matches. */
  empty: ReactNode;
  children: ReactNode;
}

export const CommandResults = ({ empty, children }: CommandResultsProps) => (
  <Primitive.List className="max-h-[min(420px,100vh-180px)] overflow-auto overscroll-contain">
    <Primitive.Empty className="note px-3 py-6 text-center">{empty}</Primitive.Empty>
    {children}
  </Primitive.List>
);

export const CommandGroup = (props: ComponentProps<typeof Primitive.Group>) => (
  <Primitive.Group className="command-group" {...props} />
);

interface CommandItemProps extends ComponentProps<typeof Primitive.Item> {
  icon: LucideIcon;
  /** Extra content at the right, such as a group, a count or a key. */
  detail?: ReactNode;
}

export const CommandItem = ({ icon: Icon, detail, children, ...props }: CommandItemProps) => (
  <Primitive.Item className="menu-item" {...props}>
    <Icon size={20} />
    <span className="min-w-0 flex-1 truncate">{children}</span>
    {detail && <span className="note flex gap-1.5">{detail}</span>}
  </Primitive.Item>
);
