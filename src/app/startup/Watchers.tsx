/*
 * Gathers the standing tasks of the app in one table and mounts them side by side. Hooks and plain
 * functions are wrapped in small components that return null, while ready-made components stand in
 * the table as they are. The entry's name becomes the React key, and `Object.entries` keeps the
 * order in which the names are written. The table lies outside `Watchers`, so a redraw finds the
 * same component types and doesn't mount them anew.
 */
import { type ComponentType, useEffect } from 'react';
import { refreshStoreFront } from '@/core/getCountryCodes';
import { navigationRef } from '@/navigation/navigationRef';
import { useNuvelaWatcher } from '@/screens/card/data/useNuvelaWatcher';
import { useSupportAuth } from '@/screens/settings/support/data/useSupportAuth';
import { TonconnectWatcher } from '@/screens/tonconnect/components/TonconnectWatcher';
import { openSolanaTransfers } from '@/screens/transfer/solana/data/openSolanaTransfers';
import { useAllowedDomains } from '@/screens/webview/data/allowedDomains';
import { SessionWatcher } from '@/security/lock/SessionWatcher';
import { useBlocksWatcher } from '@/sync/blocks/useBlocksWatcher';
import { useSolanaAccountWatcher } from '@/sync/blocks/useSolanaAccountWatcher';
import { watchDeposits } from '@/sync/exchange/marks';
import { watchPending } from '@/sync/history/watchPending';
import { HintsPrefetcher } from '@/sync/jettons/HintsPrefetcher';
import { openTransfers } from '@/sync/transfers/openTransfers';
import { AppStartEvent } from './AppStartEvent';
import { PendingSessions } from './PendingSessions';
import { PushRegistration } from './PushRegistration';
import { SessionStartEvent } from './SessionStartEvent';
import { TransferNewsWatcher } from './TransferNewsWatcher';

// They start in this order. Each is a component of its own, so that what it observes redraws nothing else.
const watchers: Record<string, ComponentType> = {
  AppStartEvent,
  SessionStartEvent,
  PushRegistration,
  PendingSessions,
  BlocksWatcher: () => {
    useBlocksWatcher();
    return null;
  },
  TransferNewsWatcher,
  PendingWatcher: () => {
    // What `watchPending` returns goes to React as the clean-up, and the empty list keeps it to
    // one run a mount.
    useEffect(() => watchPending(openTransfers, openSolanaTransfers), []);
    return null;
  },
  NuvelaWatcher: () => {
    useNuvelaWatcher();
    return null;
  },
  SolanaAccountWatcher: () => {
    useSolanaAccountWatcher();
    return null;
  },
  SupportAuth: () => {
    useSupportAuth();
    return null;
  },
  AllowedDomains: () => {
    useAllowedDomains();
    return null;
  },
  DepositWatcher: () => {
    useEffect(watchDeposits, []);
    return null;
  },
  StoreFront: () => {
    // `void` drops the promise, because React takes what an effect returns for its clean-up
    // function.
    useEffect(() => void refreshStoreFront(), []);
    return null;
  },
  HintsPrefetcher,
  TonconnectWatcher,
  // Wrapped because it needs `navRef`. Within the arrow function the name means the import, not
  // this entry.
  SessionWatcher: () => <SessionWatcher navRef={navigationRef} />,
};

/** What runs beside the screens for as long as they do. Draws nothing. */
export const Watchers = () => Object.entries(watchers).map(([name, Watcher]) => <Watcher key={name} />);
