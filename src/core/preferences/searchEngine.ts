/*
 * Keeps the chosen search engine as text in shared storage, behind an atom that falls back when
 * nothing is stored.
 */
import { atom, useAtom } from 'jotai';
import { persistedAtom } from '../stores/persistedAtom';
import { sharedStoragePersistence } from '../stores/storage';

export const searchEngines = ['google', 'ddg'] as const;

/**
 * No default here: `searchEngineAtom` turns absent or empty text into 'ddg'.
 */
const storedEngine = persistedAtom(sharedStoragePersistence, 'searchEngine', 'text');

/** Where the browser searches. Any text but "google" means DuckDuckGo. */
export const searchEngineAtom = atom(
  (get) => get(storedEngine) || 'ddg',
  (_get, set, engine: (typeof searchEngines)[number]) => set(storedEngine, engine),
);

export const useSearchEngine = () => useAtom(searchEngineAtom);
