import { type ReactNode, useSyncExternalStore } from 'react';
import { useNetwork } from '@/core/network';
import { navigationRef } from '@/navigation/navigationRef';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { WithDelay } from '@/ui/components/WithDelay';
import { HiddenCardPage } from './HiddenCardPage';

/** Loads the card service's web app once beside the screens, so that a card screen finds it in the cache. */
export function WebViewPreloaderProvider({ children }: { children: ReactNode }) {
  return (
    <>
      {children}
      <Preloader />
    </>
  );
}

/** A process's first web view holds up drawing, so the first screen comes before it. */
const HEAD_START_MS = 500;

const onReady = (listener: () => void) => navigationRef.addListener('ready', listener);

function Preloader() {
  const endpoint = nuvelaUrl(useNetwork().isTestnet);
  if (!useSyncExternalStore(onReady, () => navigationRef.isReady())) return null;
  return (
    <WithDelay delay={HEAD_START_MS}>
      <HiddenCardPage key={endpoint} endpoint={endpoint} />
    </WithDelay>
  );
}
