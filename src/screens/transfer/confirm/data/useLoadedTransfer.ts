import { useEffect, useEffectEvent, useReducer, useRef, useState } from 'react';
import { after } from '@/core/calls/after';
import { onReturn } from '@/core/lifecycle/useAppVisible';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { startCounting } from '@/sync/blocks/chainClock';
import { useAccountLite } from '@/sync/chain/accountLite';
import { useConfig } from '@/sync/chain/chainConfig';
import { useGaslessConfig } from '@/sync/transfers/gasless';
import type { LoadedTransfer, TransferRequest } from './loadedTransfer';
import { LoadRefusal, loadTransfer } from './loadTransfer';

interface Options {
  /** Stays the same for as long as the screen does. Without one there is nothing to load. */
  request: TransferRequest | undefined;
  confirmation: {
    /** What is shown must not change now. */
    isBusy(): boolean;
    /** The user is looking at this. */
    show(transfer: LoadedTransfer): void;
  };
  isGasless?: boolean;
  /** Nothing more is loaded after this, unless the gasless choice changes. */
  onRefused(refusal: LoadRefusal): void;
}

/** By the time of a later return a name may have changed hands. */
const VALID_MS = 300_000;
const LOOK_AGAIN_MS = 1000;

/**
 * Null while it loads: at first, whenever something changes that the fee or the addresses' form depend on, and when the user
 * comes back to what was read long ago.
 */
export function useLoadedTransfer({
  request,
  confirmation,
  isGasless = false,
  onRefused,
}: Options): LoadedTransfer | null {
  const config = useConfig();
  const [bounceableFormat] = useBounceableWalletFormat();
  const gaslessConfig = useGaslessConfig();
  const relay = isGasless ? gaslessConfig : null;
  const [transfer, setTransfer] = useState<LoadedTransfer | null>(null);
  const refusedChoice = useRef<boolean>(null);
  const refuse = useEffectEvent(onRefused);
  const [round, renew] = useReducer((round: number) => round + 1, 0);
  const age = useRef<() => number>(() => 0);
  useEffect(() => onReturn(() => age.current() > VALID_MS && renew()), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new round loads the same again
  useEffect(() => {
    if (!request || !config || relay === undefined || refusedChoice.current === isGasless) return;
    if (confirmation.isBusy()) return after(LOOK_AGAIN_MS, renew);
    age.current = startCounting();
    const loading = new AbortController();
    const { signal } = loading;
    setTransfer(null);
    loadTransfer(request, { config, relay, bounceableFormat, signal }).then((result) => {
      if (signal.aborted) return;
      if (result instanceof LoadRefusal) {
        refusedChoice.current = isGasless;
        refuse(result);
      } else {
        confirmation.show(result);
        setTransfer(result);
      }
    });
    return () => loading.abort();
  }, [request, confirmation, config, relay, bounceableFormat, isGasless, round]);

  return transfer;
}

/** What the paying wallet holds in nanotons, as far as it is known by now. An order for all of it never grows in sight. */
export function usePayerBalance({ account, state, messages }: LoadedTransfer): bigint {
  const live = useAccountLite(account.address);
  if (!live || live.block <= state.block || (messages[0]?.amountAll && live.balance > state.balance))
    return state.balance;
  return live.balance;
}
