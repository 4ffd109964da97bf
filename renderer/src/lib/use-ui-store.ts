import { create } from "zustand";
import { stored } from "./storage/stored.ts";

interface UiState {
  commandPaletteOpen: boolean;
  /** The student's choice; a narrow window collapses the rail whatever it is. */
  sidebarCollapsed: boolean;
  activeModal: string | null;
  /** A page of the frame fills the window; see `useWholeWindow`. */
  isWindowTaken: boolean;
  setCommandPaletteOpen(open: boolean): void;
  toggleCommandPalette(): void;
  setSidebarCollapsed(collapsed: boolean): void;
  openModal(id: string): void;
  closeModal(): void;
}

/** What several parts of the frame share, for as long as the window keeps its page. */
export const useUiStore = create<UiState>((set) => ({
  commandPaletteOpen: false,
  sidebarCollapsed: stored.sidebarCollapsed.read() === "1",
  activeModal: null,
  isWindowTaken: false,
  setCommandPaletteOpen: (commandPaletteOpen) => set({ commandPaletteOpen }),
  toggleCommandPalette: () => set((state) => ({ commandPaletteOpen: !state.commandPaletteOpen })),
  setSidebarCollapsed: (sidebarCollapsed) => {
    stored.sidebarCollapsed.keep(sidebarCollapsed ? "1" : "0");
    set({ sidebarCollapsed });
  },
  openModal: (activeModal) => set({ activeModal }),
  closeModal: () => set({ activeModal: null }),
}));
