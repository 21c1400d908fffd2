/*
 * Signs a hardware wallet in by having the device prove its address. The manifest comes first, as
 * it gives the domain to be signed; then the agreement is checked, the device asked, and the proof
 * exchanged for a token. The same proof goes into the stored connection of the web app and into
 * the token request. Foreseen failures are returned as typed results, and each ends the steps
 * there.
 */
import { getAppsFlyerUID } from '@/core/analytics/attribution';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import type { LedgerClient } from '@/ledger/LedgerClient.types';
import { pathFromAccountNumber } from '@/ledger/path';
import { wait } from '@/ledger/tonApp';
import type { Agreement } from '@/security/lock/agreement';
import { getTimeSec } from '@/sync/blocks/chainClock';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { domainOfApp } from '@/sync/tonconnect/appManifest';
import { Address } from '@/ton/address';
import { toBase64, toHex, utf8 } from '@/ton/bytes';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { chainOf } from '@/tonconnect/protocol';
import { walletStateInitOf } from '@/tonconnect/walletStateInitOf';
import {
  connectWebApp,
  DEFAULT_TON_PAYLOAD,
  enroll,
  failed,
  fetchOwnManifest,
  type InvitationIds,
  NuvelaEnrollErrorType,
  type NuvelaEnrollResult,
  obtainToken,
} from './enrolment';
import { type Proof, tonAuthParams } from './fetchUserToken';

export interface LedgerEnrolment extends InvitationIds {
  /** Once it is over, the device isn't asked. */
  agreement: Pick<Agreement, 'holds'>;
  account: LedgerWallet;
  device: Pick<LedgerClient, 'getAddressProof'>;
  isTestnet: boolean;
  /** Hears true when the device is asked, and false only when that fails. */
  setConfirming?(isConfirming: boolean): void;
  /** Tells the user why the device gave no proof. */
  onDeviceError(error: unknown): void;
}

/** Signs an account of a hardware wallet in at the card service. The device never signs a page's payload. */
export async function enrollLedger(request: LedgerEnrolment): Promise<NuvelaEnrollResult> {
  const { agreement, account, device, isTestnet, setConfirming, onDeviceError, inviteId, invitationId } = request;
  const { publicKey } = account;
  const address = Address.parse(account.address);
  const enrolment = { address: address.toString({ testOnly: isTestnet }), isTestnet, inviteId, invitationId };

  const askDevice = async (domain: string): Promise<Proof> => {
    // Taken once, because the device signs this very value and the proof has to repeat it. A
    // second reading after the user's approval could differ, and the signature would no longer
    // fit.
    const timestamp = getTimeSec();
    await wait(100);
    setConfirming?.(true);
    const { signature } = await device.getAddressProof(
      { path: pathFromAccountNumber(account.acc, isTestnet), publicKey },
      { domain, timestamp, payload: utf8.encode(DEFAULT_TON_PAYLOAD) },
      isTestnet,
    );
    // The length counts UTF-8 bytes, not characters: `é.com` has five characters but gives 6.
    return {
      timestamp,
      domain: { lengthBytes: utf8.encode(domain).length, value: domain },
      signature: toBase64(signature),
      payload: DEFAULT_TON_PAYLOAD,
    };
  };

  return enroll(enrolment, async (ids) => {
    const manifest = await fetchOwnManifest(isTestnet).catch(() => null);
    if (!manifest) return failed(NuvelaEnrollErrorType.ManifestFailed);

    // Fetching the manifest takes time, in which the agreement may have ended, so it is checked as
    // late as possible before the device prompts its owner.
    if (!agreement.holds()) return failed(NuvelaEnrollErrorType.SignFailed);
    let proof: Proof;
    try {
      // If the manifest's address yields no domain, the domain of the card service's own address
      // is signed instead.
      proof = await askDevice(domainOfApp(manifest.url) || domainOfApp(nuvelaUrl(isTestnet)));
    } catch (error) {
      onDeviceError(error);
      setConfirming?.(false);
      // This type differs from `SignFailed` because the user has already heard the reason through
      // `onDeviceError`.
      return failed(NuvelaEnrollErrorType.LedgerHandled);
    }

    // The id only accompanies the request, so failing to get it doesn't stop the sign-in.
    const appsflyerId = await getAppsFlyerUID().catch(() => undefined);
    return obtainToken(enrolment, () => {
      // The contract is always built as v4R2, so the state init fits only an address derived from
      // that version.
      const walletStateInit = walletStateInitOf(contractFromPublicKey(publicKey, WalletVersions.v4R2, isTestnet));
      const wallet = { address: address.toRawString(), network: chainOf(isTestnet), publicKey: toHex(publicKey) };
      connectWebApp(enrolment, manifest, [
        { name: 'ton_addr', ...wallet, walletStateInit },
        { name: 'ton_proof', proof },
      ]);
      return tonAuthParams({ address, publicKey, walletStateInit, proof }, { ...ids, appsflyerId }, isTestnet);
    });
  });
}
