/*
 * Signs a software wallet in with two proofs made from one key pair, one for TON and one for
 * Solana. It fetches the manifest, opens the keys, builds the replies that a connecting app would
 * get, stores them as the web app's connection, and then trades both proofs for a token. Most
 * steps that fail return a typed result, so the caller can tell them apart.
 */
import { getAppsFlyerUID } from '@/core/analytics/attribution';
import type { WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { captureError } from '@/core/log';
import type { WalletKeys } from '@/security/keys/walletKeys';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import type { ConnectItemReply } from '@/tonconnect/connectRecords';
import { walletStateInitOf } from '@/tonconnect/walletStateInitOf';
import { ConnectReplyBuilder } from '../../../tonconnect/data/ConnectReplyBuilder';
import {
  connectWebApp,
  DEFAULT_TON_PAYLOAD,
  enroll,
  failed,
  fetchOwnManifest,
  type InvitationIds,
  manifestUrlOf,
  NuvelaEnrollErrorType,
  type NuvelaEnrollResult,
  obtainToken,
} from './enrolment';
import { solanaAuthParams, tonAuthParams } from './fetchUserToken';

export interface WalletEnrolment extends InvitationIds {
  account: Pick<WalletAccount, 'address' | 'publicKey' | 'version'>;
  isTestnet: boolean;
  /** The page's, for both proofs. */
  payload?: string;
  /** Asked only when a sign-in is needed. */
  openKeys(): Promise<Pick<WalletKeys, 'keyPair'>>;
}

/** Signs a software wallet in at the card service, with its Solana side. Raises only when its connection can't be stored. */
export function enrollWallet({ account, payload, openKeys, ...rest }: WalletEnrolment): Promise<NuvelaEnrollResult> {
  const { isTestnet } = rest;
  const address = account.address.toString({ testOnly: isTestnet });
  // `rest` brings the network and the invitation ids along; only the address is added, in the form
  // for that network.
  const enrolment = { ...rest, address };

  return enroll(enrolment, async (ids) => {
    const manifestUrl = manifestUrlOf(isTestnet);
    // The handler reports the error and gives undefined, so a failed fetch ends in the check
    // below.
    const manifest = await fetchOwnManifest(isTestnet).catch(logAs('getAppManifest', { manifestUrl }));
    if (!manifest) return failed(NuvelaEnrollErrorType.ManifestFailed);

    // The keys come after the manifest, so the user isn't asked for them when the sign-in can't go
    // on anyway. A refusal becomes `SignFailed`.
    const keys = await openKeys().catch(() => null);
    if (!keys) return failed(NuvelaEnrollErrorType.SignFailed);
    const { secretKey, publicKey } = keys.keyPair;

    const walletStateInit = walletStateInitOf(contractFromPublicKey(account.publicKey, account.version, isTestnet));
    // The order matters, as the proofs are later told apart by position. The page's payload serves
    // both; without one, each has its own default.
    const items = [
      { name: 'ton_addr' },
      { name: 'ton_proof', payload: payload ?? DEFAULT_TON_PAYLOAD },
      { name: 'solana_proof', payload: payload ?? 'solana-proof-any' },
    ];
    let replyItems: ConnectItemReply[];
    try {
      const builder = new ConnectReplyBuilder({ items, manifestUrl }, manifest);
      replyItems = builder.createReplyItems(address, secretKey, publicKey, walletStateInit, isTestnet);
    } catch {
      return failed(NuvelaEnrollErrorType.ReplyItemsFailed);
    }
    // This stands outside the `try`, so a connection that can't be stored is raised and not
    // reported as `ReplyItemsFailed`.
    connectWebApp(enrolment, manifest, replyItems);

    // The address reply has no proof and drops out, which leaves TON first and Solana second. If
    // one proof were missing, the other would come first and the second name would be undefined,
    // so the check below catches either case.
    const [proof, solanaProof] = replyItems.flatMap((item) => ('proof' in item ? item.proof : []));
    if (!proof || !solanaProof) return failed(NuvelaEnrollErrorType.NoProof);

    const appsflyerId = await getAppsFlyerUID().catch(logAs('getAppsFlyerUID'));
    return obtainToken(enrolment, () => [
      tonAuthParams(
        { address: account.address, publicKey, walletStateInit, proof },
        { ...ids, appsflyerId },
        isTestnet,
      ),
      solanaAuthParams(solanaAddressFromPublicKey(publicKey), solanaProof, isTestnet),
    ]);
  });
}

/**
 * Makes a handler for `catch` that reports the error under the step's name, such as
 * `useNuvelaEnroll:getAppsFlyerUID`, and turns the failure into undefined.
 */
const logAs =
  (step: string, extra?: Record<string, unknown>) =>
  (error: unknown): undefined =>
    void captureError(error, `useNuvelaEnroll:${step}`, extra);
