import { createStore } from 'jotai';

type RootStore = ReturnType<typeof createStore>;

let current: RootStore = createStore();

/** Holds the atoms of the tree on screen. For operations outside components: they write through it, so screens follow. */
export const rootStore = (): RootStore => current;

/** The store of a rebuilt tree: its atoms read what the device remembers anew. */
export function renewRootStore(): RootStore {
  current = createStore();
  return current;
}
