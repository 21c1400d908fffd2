import { getAppState } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import type { KeysAuth } from '@/security/keysAuth';
import type { Address } from '@/ton/address';
import { requestList } from './requestLists';
import { respondWalletRequest } from './signedCalls';
import { ownAddress, type RequestAnswer } from './walletRequest';

interface AnswerParams extends Pick<KeysAuth, 'authenticate'> {
  /** The wallet that was asked. It signs, whichever is selected by then. */
  address: Address;
  network: Network;
  requestId: string;
  status: RequestAnswer;
}

/** Never rejects. The request stays in its list unless it is "answered". */
export async function answerRequest(params: AnswerParams): Promise<'answered' | 'cancelled' | 'failed'> {
  const { address, network, requestId, status, authenticate } = params;
  const selectedAccount = getAppState().addresses.find((account) => account.address.equals(address));
  if (!selectedAccount) return 'failed';
  const keys = await authenticate({ selectedAccount, cancelable: true }).catch(() => null);
  if (!keys) return 'cancelled';

  const walletAddress = ownAddress(address, network);
  const list = requestList(walletAddress);
  try {
    const { request } = await respondWalletRequest({ keys, requestId, walletAddress, status, ...network });
    list.removeRequest(request?.requestId ?? requestId);
    return 'answered';
  } catch (error) {
    // The call's answer was lost, and the stream has told what became of it.
    if (list.find(requestId)?.status === status) return 'answered';
    captureError(error, 'answerRequest:respond');
    return 'failed';
  }
}
