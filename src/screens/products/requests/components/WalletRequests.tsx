/*
 * Draws one home item for each watched request that awaitsAnswerOf accepts for this wallet. Items
 * are keyed by requestId, so each keeps its own state when others come or go.
 */
import type { Address } from '@/ton/address';
import { OnHome } from '../../components/OnHome';
import { useWalletRequestsWatcher } from '../data/useWalletRequestsWatcher';
import { awaitsAnswerOf } from '../data/walletRequest';
import { WalletRequestItem } from './WalletRequestItem';

/** Home's block of the questions that wait for the wallet's answer. */
export function WalletRequests({ address }: { address: Address }) {
  return useWalletRequestsWatcher(address)
    .filter((request) => awaitsAnswerOf(address, request))
    .map((request) => (
      <OnHome key={request.requestId}>
        <WalletRequestItem request={request} address={address} />
      </OnHome>
    ));
}
