import { useState } from "react";
import { useSearchParams } from "react-router";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { useStudySubject } from "../subjects/use-study-subject.ts";
import { useLibraryItem, useLibraryItems } from "../use-question-bank.ts";

/** The notes or videos of a subject and the open one, which the URL can select. */
export function useShelf(kind: "note" | "video") {
  const [address] = useSearchParams();
  const { subjects, subject, setSubject } = useStudySubject(address.get("subject"));
  const [openId, open] = useState(address.get(kind));
  const [search, setSearch] = useState("");
  const { data: items = [], isLoading } = useLibraryItems(subject, kind);
  const { data: openItem } = useLibraryItem(openId);
  const finished = new Set(useStored(stored.finishedReadings(subject)));
  return {
    subjects,
    subject,
    setSubject(name: string) {
      open(null);
      setSubject(name);
    },
    items,
    isLoading,
    openId,
    /** Undefined while loading, null if it no longer exists. */
    openItem,
    open,
    close: () => open(null),
    search,
    setSearch,
    finished,
  };
}

export type Shelf = ReturnType<typeof useShelf>;
