import { useAtomValue, useSetAtom } from 'jotai';
import { z } from 'zod';
import { persistedAtom } from '../stores/persistedAtom';
import { storage } from '../stores/storage';

/** Ids of banners that the user has closed, oldest first. */
export const hiddenBanners = persistedAtom(storage, 'hiddenBanners', z.array(z.string()), []);

export const useHiddenBanners = () => useAtomValue(hiddenBanners);
export const useSetHiddenBanners = () => useSetAtom(hiddenBanners);

export function useMarkBannerHidden() {
  const setHidden = useSetHiddenBanners();
  return (id: string) => setHidden((ids) => (ids.includes(id) ? ids : [...ids, id]));
}
