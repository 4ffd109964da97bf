import { useQuery } from "@tanstack/react-query";
import { listTickets, openTicket } from "./tickets.ts";

/** Reloaded by every page, as there may be a reply. */
export const useTickets = () => useQuery({ queryKey: ["tickets"], queryFn: listTickets, staleTime: 0 });

export const useTicket = (id: string) =>
  useQuery({ queryKey: ["tickets", id], queryFn: () => openTicket(id), staleTime: 0 });
