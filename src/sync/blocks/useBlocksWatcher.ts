import { focusManager, useIsRestoring } from '@tanstack/react-query';
import { atom, useAtom, useAtomValue, useSetAtom } from 'jotai';
import { useEffect, useState } from 'react';
import { after } from '@/core/calls/after';
import { useAppVisible } from '@/core/lifecycle/useAppVisible';
import { useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { touchDoubtful } from '../cache/queryClient';
import { BlocksWatcher } from './BlocksWatcher';
import { onBlock, onBlocksLost, onSilence } from './followBlocks';
import { readWithoutBlocks } from './readWithoutBlocks';

/** "connected" from the first answer of the stream on, and until it has long named no block. */
export const blockWatcherAtom = atom<'connecting' | 'connected'>('connecting');

/** A start and a change of network take less. */
const LOST_AFTER_MS = 5000;
const isLostAtom = atom(false);

/** True once the chain has been out of reach for a while, until it is back. */
export const useIsConnectionLost = () => useAtomValue(isLostAtom);

/** Keeps all account data up to date with the selected network's blocks while the app is in front. */
export function useBlocksWatcher(): void {
  const network = useNetwork();
  const isActive = useAppVisible() === 'active';
  // Blocks that came before the last run's answers are back would leave them as they are.
  const isRestoring = useIsRestoring();
  const [state, setState] = useAtom(blockWatcherAtom);
  const setLost = useSetAtom(isLostAtom);
  const [isSilent, setSilent] = useState(false);

  useEffect(() => focusManager.setFocused(isActive), [isActive]);

  // Here and not where it is shown: a screen that opens later says it at once.
  const isConnecting = isActive && state === 'connecting';
  useEffect(() => {
    if (!isConnecting) return;
    const stop = after(LOST_AFTER_MS, () => setLost(true));
    return () => {
      stop();
      setLost(false);
    };
  }, [isConnecting, setLost]);

  useEffect(() => {
    if (!isActive || isRestoring) return;
    touchDoubtful();
    const watcher = new BlocksWatcher(network.isTestnet ? settings.TON_TESTNET_URL : settings.TON_MAINNET_URL);
    const stopped = new AbortController();
    const onNews = () => {
      setState('connected');
      setSilent(false);
    };
    watcher.on('new_session', () => {
      onNews();
      onBlocksLost();
    });
    watcher.on('block', (message) => {
      onNews();
      onBlock(message, network, stopped.signal);
    });
    watcher.on('silence', () => {
      setState('connecting');
      setSilent(true);
      onSilence(network);
    });
    return () => {
      watcher.stop();
      stopped.abort();
      onSilence(network);
    };
  }, [network, isActive, isRestoring, setState]);

  // Some networks let no web socket pass. Whoever comes back to the app there needn't wait for another silence.
  const isReading = isSilent && isActive;
  useEffect(() => (isReading ? readWithoutBlocks(network) : undefined), [isReading, network]);
}
