import { useAtomValue } from 'jotai';
import { useEffect, useState } from 'react';
import { after } from '@/core/calls/after';
import { blockWatcherAtom } from './useBlocksWatcher';

/** A start and a change of network take less. */
const LOST_AFTER_MS = 5000;

/** True once the chain has been out of reach for a while, until it is back. */
export function useIsConnectionLost(): boolean {
  const isConnecting = useAtomValue(blockWatcherAtom) === 'connecting';
  const [isLost, setLost] = useState(false);
  useEffect(() => {
    if (!isConnecting) return;
    const stop = after(LOST_AFTER_MS, () => setLost(true));
    return () => {
      stop();
      setLost(false);
    };
  }, [isConnecting]);
  return isLost;
}
