import { atom, useAtom } from 'jotai';

/** What the last probe of the card web app's local storage found. */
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

export function useLocalStorageStatus() {
  const [status, setStatus] = useAtom(localStorageStatusAtom);
  const update = (found: Partial<LocalStorageStatus>) =>
    setStatus((known) => ({ ...known, ...found, lastChecked: Date.now() }));
  return [status, update] as const;
}
