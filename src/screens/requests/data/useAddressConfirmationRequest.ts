import { useState } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { requestList, useRequestsKey, useWalletRequests } from './requestLists';
import { createWalletRequest } from './signedCalls';
import type { WalletRequestStatus } from './walletRequest';

export interface AddressConfirmationRequest {
  /** Of the request that was made last. */
  requestId: string | null;
  /** Follows the answer for as long as home's stream is open. */
  status: WalletRequestStatus | 'not-requested';
  /** Rejects when the keys are refused. A call that fails changes nothing, and a hardware wallet can't ask. */
  sendRequest(): Promise<void>;
  reset(): void;
}

/** Asks the owner of an address whether it is theirs. */
export function useAddressConfirmationRequest(confirmant: string | undefined): AddressConfirmationRequest {
  const { isTestnet } = useNetwork();
  const isLedger = useScreenAccount()?.isLedger;
  const selectedAccount = useSelectedAccount();
  const { authenticate } = useKeysAuth();
  const requester = useRequestsKey();
  const [requestId, setRequestId] = useState<string | null>(null);
  const request = useWalletRequests(requester).find((record) => record.requestId === requestId);

  const sendRequest = async () => {
    if (!confirmant || !selectedAccount || isLedger) return;
    const keys = await authenticate({ selectedAccount, cancelable: true });
    try {
      const created = await createWalletRequest({ keys, requester, confirmant, isTestnet });
      requestList(requester).addRequest(created);
      setRequestId(created.requestId);
    } catch (error) {
      captureError(error, 'useAddressConfirmationRequest:create');
    }
  };
  return { requestId, status: request?.status ?? 'not-requested', sendRequest, reset: () => setRequestId(null) };
}
