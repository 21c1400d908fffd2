import { getAppState } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import type { KeysAuth } from '@/security/keys/keysAuth';
import type { Address } from '@/ton/address';
import { isUnanswered } from '@/ton/client/http';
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

type Outcome = 'answered' | 'cancelled' | 'unreachable' | 'failed' | 'expired';

/** Never rejects. A request can run out while its user is asked for the PIN. One whose answer doesn't arrive stays in its list. */
export async function answerRequest(params: AnswerParams): Promise<Outcome> {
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
    // The stream has told what became of it: also when it was the call's answer that got lost.
    const outcome = list.find(requestId)?.status;
    if (outcome === status) return 'answered';
    if (outcome === 'expired') return outcome;
    captureError(error, 'answerRequest:respond');
    return isUnanswered(error) ? 'unreachable' : 'failed';
  }
}
