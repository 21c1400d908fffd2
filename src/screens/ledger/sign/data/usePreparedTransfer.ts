/*
 * Loads the summary of an order and loads it again when the request, the config or the address
 * format changes. The first refusal is final: it is reported once and stops further loading.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useConfig } from '@/sync/chain/chainConfig';
import { LoadRefusal } from '../../../transfer/confirm/data/loadTransfer';
import { type LedgerTransferRequest, type PreparedTransfer, prepareTransfer } from './prepareTransfer';
import type { Signing } from './signAndSend';

/** Null while it loads, and after a refusal. It needs no device, so the summary waits while one is connected. */
export function usePreparedTransfer(
  request: LedgerTransferRequest | undefined,
  signing: Signing,
  onRefused: (refusal: LoadRefusal) => void,
): PreparedTransfer | null {
  const config = useConfig();
  const [bounceableFormat] = useBounceableWalletFormat();
  const [transfer, setTransfer] = useState<PreparedTransfer | null>(null);
  const isRefused = useRef(false);

  // As an effect event it sees the latest `signing` and `onRefused` without starting a new load
  // when they change. A result that arrives while signing is busy is dropped, so the transfer on
  // screen doesn't change under the user.
  const take = useEffectEvent((result: PreparedTransfer | LoadRefusal) => {
    if (result instanceof LoadRefusal) {
      isRefused.current = true;
      onRefused(result);
    } else if (!signing.isBusy()) {
      signing.show(result);
      setTransfer(result);
    }
  });
  useEffect(() => {
    if (!request || !config || isRefused.current) return;
    const loading = new AbortController();
    const { signal } = loading;
    // An aborted load still resolves, with a refusal. Without this check, a mere change of
    // settings would count as one and block all later loads.
    void prepareTransfer(request, { config, bounceableFormat, signal }).then(
      (result) => signal.aborted || take(result),
    );
    return () => loading.abort();
  }, [request, config, bounceableFormat]);

  return transfer;
}
