import { focusManager, useIsRestoring } from '@tanstack/react-query';
import { atom, useSetAtom } from 'jotai';
import { useEffect } from 'react';
import { useAppVisible } from '@/core/lifecycle/useAppVisible';
import { useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { touchMisdated } from '../cache/queryClient';
import { BlocksWatcher } from './BlocksWatcher';
import { onBlock, onBlocksLost, onSilence } from './followBlocks';

/** "connected" from the first answer of the stream on, and until it has long named no block. */
export const blockWatcherAtom = atom<'connecting' | 'connected'>('connecting');

/** Keeps all account data up to date with the selected network's blocks while the app is in front. */
export function useBlocksWatcher(): void {
  const network = useNetwork();
  const isActive = useAppVisible() === 'active';
  // Blocks that came before the last run's answers are back would leave them as they are.
  const isRestoring = useIsRestoring();
  const setState = useSetAtom(blockWatcherAtom);

  useEffect(() => focusManager.setFocused(isActive), [isActive]);

  useEffect(() => {
    if (!isActive || isRestoring) return;
    touchMisdated();
    const watcher = new BlocksWatcher(network.isTestnet ? settings.TON_TESTNET_URL : settings.TON_MAINNET_URL);
    const stopped = new AbortController();
    watcher.on('new_session', () => {
      setState('connected');
      onBlocksLost();
    });
    watcher.on('block', (message) => {
      setState('connected');
      onBlock(message, network, stopped.signal);
    });
    watcher.on('silence', () => {
      setState('connecting');
      onSilence(network);
    });
    return () => {
      watcher.stop();
      stopped.abort();
      onSilence(network);
    };
  }, [network, isActive, isRestoring, setState]);
}
