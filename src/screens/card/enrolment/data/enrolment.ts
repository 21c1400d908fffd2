import { queries } from '@/sync/cache/queries';
import { fetchOnce, queryClient } from '@/sync/cache/queryClient';
import { getInvitationId, getInviteId } from '@/sync/card/invitations';
import { getNuvelaToken, setNuvelaToken } from '@/sync/card/nuvelaToken';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { NuvelaUserState, nuvelaStatusQuery } from '@/sync/card/useNuvelaAccountStatus';
import { nuvelaAccountsQuery } from '@/sync/card/useNuvelaAccounts';
import { domainOfApp, forgetManifest, getAppManifest } from '@/sync/tonconnect/appManifest';
import { saveAppConnection } from '@/sync/tonconnect/connectedApps';
import { isOwnSite } from '@/sync/tonconnect/isOwnSite';
import { type ConnectItemReply, TonConnectBridgeType } from '@/tonconnect/connectRecords';
import type { AppManifest } from '@/tonconnect/manifest';
import { getIsConnectAppReady } from '../../data/useIsConnectAppReady';
import { fetchUserToken, type Referral, type SignInRequest } from './fetchUserToken';

// The steps that the enrolments of a software wallet and of a hardware wallet share.

export const NuvelaEnrollErrorType = {
  FetchTokenFailed: 'FetchTokenFailed',
  /** The user didn't open the keys. */
  SignFailed: 'SignFailed',
  ManifestFailed: 'ManifestFailed',
  ReplyItemsFailed: 'ReplyItemsFailed',
  NoProof: 'NoProof',
  /** The user has been told already. */
  LedgerHandled: 'LedgerHandled',
  // No enrolment ends with one of these.
  NoDomainKey: 'NoDomainKey',
  DomainKeyFailed: 'DomainKeyFailed',
  CreateSignatureFailed: 'CreateSignatureFailed',
  AfterEnrollFailed: 'AfterEnrollFailed',
} as const;
export type NuvelaEnrollErrorType = (typeof NuvelaEnrollErrorType)[keyof typeof NuvelaEnrollErrorType];

export type NuvelaEnrollResult = { type: 'success' } | { type: 'error'; error: NuvelaEnrollErrorType };

export const failed = (error: NuvelaEnrollErrorType): NuvelaEnrollResult => ({ type: 'error', error });

export const DEFAULT_TON_PAYLOAD = 'ton-proof-any';

export const manifestUrlOf = (isTestnet: boolean): string => `${nuvelaUrl(isTestnet)}/jsons/tonconnect-manifest.json`;

/** Null unless it names a domain of the service or of the app's maker: the proofs sign their holder in at that one. */
export async function fetchOwnManifest(isTestnet: boolean): Promise<AppManifest | null> {
  const isOwn = ({ url }: AppManifest) => !domainOfApp(url) || isOwnSite(url);
  const manifest = await getAppManifest(manifestUrlOf(isTestnet), isOwn);
  return manifest === 'unfit' ? null : manifest;
}

export type InvitationIds = Pick<Referral, 'inviteId' | 'invitationId'>;

export interface Enrolment extends InvitationIds {
  /** The wallet's friendly text for the network. */
  address: string;
  isTestnet: boolean;
}

/**
 * Runs `signIn` unless the wallet is signed in and connected, and there is no invitation. However that ends, the cache then
 * says where it stands.
 */
export async function enroll(
  { address, isTestnet, ...given }: Enrolment,
  signIn: (ids: InvitationIds) => Promise<NuvelaEnrollResult>,
): Promise<NuvelaEnrollResult> {
  const ids = { inviteId: given.inviteId, invitationId: given.invitationId ?? getInvitationId() };
  // The service hears of an invitation only at a sign-in.
  const isInvited = !!(ids.inviteId || ids.invitationId || getInviteId());
  const isSignedIn = !isInvited && !!getNuvelaToken(address) && getIsConnectAppReady(nuvelaUrl(isTestnet), address);
  const result: NuvelaEnrollResult = isSignedIn ? { type: 'success' } : await signIn(ids);
  // It may have named a wrong domain, and would do so at each try.
  if (result.type === 'error') forgetManifest(manifestUrlOf(isTestnet));
  await onNuvelaEnroll(address, isTestnet);
  return result;
}

/** The web app finds the wallet connected. Raises when that can't be stored. */
export function connectWebApp(
  { address, isTestnet }: Enrolment,
  manifest: AppManifest,
  replyItems: ConnectItemReply[],
) {
  const { name, iconUrl } = manifest;
  saveAppConnection({
    address,
    app: {
      name,
      iconUrl,
      url: nuvelaUrl(isTestnet),
      autoConnectDisabled: false,
      manifestUrl: manifestUrlOf(isTestnet),
    },
    connections: [{ type: TonConnectBridgeType.Injected, replyItems }],
  });
}

/**
 * Trades the proofs for a token, which takes the place of the wallet's earlier one. The call can outlast its screen: by its
 * end the wallet may have been removed.
 */
export async function obtainToken(
  { address, isTestnet }: Enrolment,
  prepare: () => SignInRequest,
): Promise<NuvelaEnrollResult> {
  try {
    const token = await fetchUserToken(prepare(), isTestnet);
    // The connection was stored before the call, and goes with the wallet.
    if (!getIsConnectAppReady(nuvelaUrl(isTestnet), address)) return failed(NuvelaEnrollErrorType.FetchTokenFailed);
    setNuvelaToken(address, token);
    return { type: 'success' };
  } catch {
    // The earlier token stays. If it is no longer accepted, the next read takes it away.
    return failed(NuvelaEnrollErrorType.FetchTokenFailed);
  }
}

/** Never fails: what can't be read now is left to the queries. */
async function onNuvelaEnroll(address: string, isTestnet: boolean): Promise<void> {
  const token = getNuvelaToken(address);
  if (!token) return;
  const isCurrent = () => getNuvelaToken(address) === token;
  const status = nuvelaStatusQuery(address, { isTestnet });
  // Else the answer for somebody who wasn't signed in would count for an hour.
  void queryClient.invalidateQueries({ queryKey: queries.nuvela(address).iban });
  // It may be about to say "need-enrollment".
  await queryClient.cancelQueries({ queryKey: status.queryKey });
  try {
    // Both are written here, also where the socket has started another read: the lock gate and the page ask next.
    const record = await fetchOnce({ ...status, staleTime: 0 });
    if (!isCurrent()) return;
    queryClient.setQueryData(status.queryKey, record);
    if (record.state !== NuvelaUserState.Ok) return;
    const list = nuvelaAccountsQuery(address, 'private', { isTestnet });
    const accounts = await fetchOnce({ ...list, staleTime: 0 });
    if (isCurrent()) queryClient.setQueryData(list.queryKey, accounts);
  } catch {
    void queryClient.invalidateQueries({ queryKey: status.queryKey });
  }
}
