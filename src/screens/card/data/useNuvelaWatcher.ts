import type { QueryKey } from '@tanstack/react-query';
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { onReturn } from '@/core/lifecycle/useAppVisible';
import { useNetwork } from '@/core/network';
import { queries } from '@/sync/cache/queries';
import { queryClient, touch, touchOnce } from '@/sync/cache/queryClient';
import { useNuvelaToken } from '@/sync/card/nuvelaToken';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { type NuvelaUpdateEvent, watchNuvelaAccountUpdates } from './watchNuvelaAccountUpdates';

/** Keeps the selected wallet's status and accounts polled, and has them read at once when the service tells of a change. */
export function useNuvelaWatcher(): void {
  const { isTestnet } = useNetwork();
  const address = useSelectedAccount()?.addressString ?? '';
  const token = useNuvelaToken(address);
  useNuvelaAccounts(address);

  useEffect(() => {
    if (!token) return;
    listsOf(address).forEach(refetch);
    const hear = (event: NuvelaUpdateEvent) => {
      // Where no socket gets through, each attempt ends so. One read for each is enough, even if it fails.
      const read = event.type === 'closed' ? touchOnce : touch;
      for (const queryKey of changedBy(event, address)) touchKey(queryKey, read);
    };
    const watch = () => watchNuvelaAccountUpdates(token, hear, isTestnet);
    let stop = watch();
    // The system cuts the connections of an app in the background without a word, and the user comes back for a payment.
    const stopReturns = onReturn(() => {
      stop();
      stop = watch();
      touchKey(queries.nuvela(address).otp);
    });
    return () => {
      stopReturns();
      stop();
    };
  }, [address, isTestnet, token]);

  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') refetch(queries.nuvela(address).status);
    });
    return () => subscription.remove();
  }, [address]);
}

/** Only the one in use is read. */
function listsOf(address: string): QueryKey[] {
  const { cards } = queries.nuvela(address);
  return [cards('private'), cards('public')];
}

function changedBy({ type, message }: NuvelaUpdateEvent, address: string): QueryKey[] {
  const { status, otp } = queries.nuvela(address);
  switch (type) {
    case 'connected':
      // Nothing polls for payments, and one may have been held while the socket was closed.
      return [...listsOf(address), otp];
    case 'accounts_changed':
    case 'balance_change':
    case 'limits_change':
    case 'prepaid_transaction':
      return listsOf(address);
    case 'state_change':
      return [status];
    case 'error':
      // The read is refused too, which takes the token.
      return message === 'invalid_token' ? [status] : [];
    case 'closed':
    case 'inapp_otp':
    case 'inapp_otp_confirmation':
      return [otp];
    default:
      return [];
  }
}

/** A read that is under way will do. */
const refetch = (queryKey: QueryKey) =>
  void queryClient.refetchQueries({ queryKey, type: 'active' }, { cancelRefetch: false });

function touchKey(queryKey: QueryKey, read = touch): void {
  const query = queryClient.getQueryCache().find({ queryKey });
  if (query) void read(query);
}
