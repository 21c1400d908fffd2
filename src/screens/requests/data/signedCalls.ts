import { sha256 } from '@noble/hashes/sha2.js';
import { z } from 'zod';
import { networkName } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import type { WalletKeys } from '@/security/keys/walletKeys';
import { getTimeSec } from '@/sync/blocks/chainClock';
import { toBase64, utf8 } from '@/ton/bytes';
import { sign } from '@/ton/keys/sign';
import { type RequestAnswer, type WalletRequest, walletRequestSchema } from './walletRequest';

type Keys = Pick<WalletKeys, 'keyPair'>;

/** Signs the digest of the text, not the text. */
export const signWalletRequest = (text: string, { keyPair }: Keys): string =>
  toBase64(sign(sha256(utf8.encode(text)), keyPair.secretKey));

interface RespondParams {
  keys: Keys;
  requestId: string;
  /** The answering wallet's `ownAddress`. */
  walletAddress: string;
  status: RequestAnswer;
  isTestnet: boolean;
}

/** The status says that the service has the answer, whatever the body is. */
const respondedSchema = z.object({ request: z.object({ requestId: z.string() }).optional() }).catch({});

export function respondWalletRequest({ keys, requestId, walletAddress, status, isTestnet }: RespondParams) {
  const timestamp = getTimeSec();
  const text = ['WALLET_REQUEST_RESPOND', requestId, walletAddress, status, '', timestamp].join('|');
  const signature = signWalletRequest(text, keys);
  const body = { requestId, walletAddress, status, signature, timestamp, network: networkName({ isTestnet }) };
  return postToService('/wallet-request/respond', body, respondedSchema);
}

interface CreateParams {
  keys: Keys;
  /** The asking wallet's `ownAddress`. */
  requester: string;
  confirmant: string;
  /** These two are signed and not sent: the service can check a signature only with their defaults. */
  message?: string;
  expirationSeconds?: number;
  isTestnet: boolean;
}

export function createWalletRequest(params: CreateParams): Promise<WalletRequest> {
  const { keys, requester, confirmant, message = '', expirationSeconds = 300, isTestnet } = params;
  const timestamp = getTimeSec();
  const text = ['WALLET_REQUEST_CREATE', requester, confirmant, message, expirationSeconds, timestamp, ''].join('|');
  const signature = signWalletRequest(text, keys);
  const body = { requestor: requester, confirmant, signature, timestamp, network: networkName({ isTestnet }) };
  return postToService('/wallet-request/create', body, walletRequestSchema);
}
