import { useAtomValue, useSetAtom } from 'jotai';
import { z } from 'zod';
import { persistedAtom } from '../stores/persistedAtom';
import { rootStore } from '../stores/rootStore';
import { storage } from '../stores/storage';

/** Ids of banners that the user has closed, oldest first. */
export const hiddenBanners = persistedAtom(storage, 'hiddenBanners', z.array(z.string()), []);

export const useHiddenBanners = () => useAtomValue(hiddenBanners);
export const useSetHiddenBanners = () => useSetAtom(hiddenBanners);

export function useMarkBannerHidden() {
  const setHidden = useSetHiddenBanners();
  return (id: string) => setHidden((ids) => (ids.includes(id) ? ids : [...ids, id]));
}

/** Whether one banner has been closed, and how to close it. */
export function useHiddenBanner(id: string): [isHidden: boolean, hide: () => void] {
  const markHidden = useMarkBannerHidden();
  return [useHiddenBanners().includes(id), () => markHidden(id)];
}

/** Deletes the ids that end with one of these addresses. */
export function forgetBannersOf(names: readonly string[]): void {
  const ids = rootStore().get(hiddenBanners);
  const rest = ids.filter((id) => !names.some((name) => id.endsWith(name)));
  if (rest.length < ids.length) rootStore().set(hiddenBanners, rest);
}
