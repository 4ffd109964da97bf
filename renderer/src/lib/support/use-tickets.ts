import { useQuery } from "@tanstack/react-query";
import { listTickets, openTicket } from "./tickets.ts";

/** Asked for anew by every screen: an answer may have come. */
export const useTickets = () => useQuery({ queryKey: ["tickets"], queryFn: listTickets, staleTime: 0 });

export const useTicket = (id: string) =>
  useQuery({ queryKey: ["tickets", id], queryFn: () => openTicket(id), staleTime: 0 });
