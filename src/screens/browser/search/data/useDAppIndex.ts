import { atom, useAtomValue } from 'jotai';
import { networkAtom } from '@/core/network';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { connectExtensionsMapAtom } from '@/sync/tonconnect/stores';
import { buildDAppIndex, type DAppIndex } from './dappIndex';
import { wellKnownDApps } from './wellKnownDApps';

const indexAtom = atom((get) => {
  const connected = Object.values(get(connectExtensionsMapAtom)).flatMap((apps = {}) => Object.values(apps));
  // In an ordinary page view the card service's web app isn't signed in.
  const cardApp = nuvelaUrl(get(networkAtom).isTestnet);
  return buildDAppIndex(
    connected.filter(({ url }) => url !== cardApp),
    wellKnownDApps(),
  );
});

/** Over the apps of all wallets on the device. It is built again only when those change. */
export const useDAppIndex = (): DAppIndex => useAtomValue(indexAtom);
