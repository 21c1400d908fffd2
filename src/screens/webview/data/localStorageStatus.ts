import { atom, useAtomValue, useSetAtom } from 'jotai';

/** What the last probe of a page's local storage found. */
export interface LocalStorageStatus {
  /** A test item was written and read back. */
  isAvailable: boolean;
  isObjectAvailable?: boolean;
  keys: readonly string[];
  /** Two for each character of every name and value. */
  totalSizeBytes?: number;
  error?: string;
  /** In milliseconds; 0 until the first probe. */
  lastChecked: number;
}

export const localStorageStatusAtom = atom<LocalStorageStatus>({ isAvailable: false, keys: [], lastChecked: 0 });

export function useUpdateLocalStorageStatus() {
  const setStatus = useSetAtom(localStorageStatusAtom);
  return (found: Partial<LocalStorageStatus>) =>
    setStatus((known) => ({ ...known, ...found, lastChecked: Date.now() }));
}

export const useLocalStorageStatus = () =>
  [useAtomValue(localStorageStatusAtom), useUpdateLocalStorageStatus()] as const;
