import { atom, useAtomValue } from 'jotai';
import { connectExtensionsMapAtom } from '../../../tonconnect/data/stores';
import { buildDAppIndex, type DAppIndex } from './dappIndex';
import { wellKnownDApps } from './wellKnownDApps';

const indexAtom = atom((get) => {
  const connected = Object.values(get(connectExtensionsMapAtom)).flatMap((apps = {}) => Object.values(apps));
  return buildDAppIndex(connected, wellKnownDApps());
});

/** Over the apps of all wallets on the device. It is built again only when those change. */
export const useDAppIndex = (): DAppIndex => useAtomValue(indexAtom);
