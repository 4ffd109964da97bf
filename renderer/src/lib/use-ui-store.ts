import { create } from "zustand";
import { stored } from "./storage/stored.ts";

interface UiState {
  commandPaletteOpen: boolean;
  /** The student's choice. In a narrow window, the rail is collapsed in any case. */
  sidebarCollapsed: boolean;
  activeModal: string | null;
  /** True while a page fills the window; see `useWholeWindow`. */
  isWindowTaken: boolean;
  setCommandPaletteOpen(open: boolean): void;
  toggleCommandPalette(): void;
  setSidebarCollapsed(collapsed: boolean): void;
  openModal(id: string): void;
  closeModal(): void;
}

/** Shared state of the frame. */
export const useUiStore = create<UiState>((set) => ({
  commandPaletteOpen: false,
  sidebarCollapsed: stored.sidebarCollapsed.read(),
  activeModal: null,
  isWindowTaken: false,
  setCommandPaletteOpen: (commandPaletteOpen) => set({ commandPaletteOpen }),
  toggleCommandPalette: () => set((state) => ({ commandPaletteOpen: !state.commandPaletteOpen })),
  setSidebarCollapsed: (sidebarCollapsed) => {
    stored.sidebarCollapsed.write(sidebarCollapsed);
    set({ sidebarCollapsed });
  },
  openModal: (activeModal) => set({ activeModal }),
  closeModal: () => set({ activeModal: null }),
}));
