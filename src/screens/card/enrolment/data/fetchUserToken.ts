/*
 * Builds the sign-in entries for the card service and trades them for a user token. Each builder
 * puts a proof from a connect reply into the same key shape; the stacks differ in network name and
 * in how the public key is written. `fetchUserToken` posts one entry, or the TON and Solana pair,
 * and ends with a non-empty token or an exception, which `obtainToken` turns into a failed result.
 */
import { networkName, solanaNetworkName } from '@/core/network';
import { accepted, postToCardService } from '@/sync/card/postToCardService';
import type { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import type { ConnectItemReply } from '@/tonconnect/connectRecords';

/**
 * Taken from the Solana reply, but the TON entry is typed with it too.
 */
export type Proof = Extract<ConnectItemReply, { name: 'solana_proof' }>['proof'];

interface NuvelaAuthKey {
  kind: 'tonconnect-v2';
  wallet: 'quillon';
  /**
   * For TON `publicKey` is hex and `walletStateInit` is set; for Solana `publicKey` repeats the
   * address.
   */
  config: { address: string; proof: Proof & { publicKey: string; walletStateInit?: string } };
}

/** Who brought the user. */
export interface Referral {
  inviteId?: string;
  invitationId?: string;
  appsflyerId?: string;
}

export interface NuvelaAuthParams extends Referral {
  stack: 'ton' | 'solana';
  network: string;
  key: NuvelaAuthKey;
}

const keyOf = (config: NuvelaAuthKey['config']): NuvelaAuthKey => ({
  kind: 'tonconnect-v2',
  wallet: 'quillon',
  config,
});

interface ProvenWallet {
  address: Address;
  publicKey: Uint8Array;
  walletStateInit: string;
  proof: Proof;
}

/**
 * The referral goes into this entry alone, so a pair carries it once.
 */
export function tonAuthParams(wallet: ProvenWallet, referral: Referral, isTestnet: boolean): NuvelaAuthParams {
  const { address, publicKey, walletStateInit, proof } = wallet;
  return {
    stack: 'ton',
    network: `ton-${networkName({ isTestnet })}`,
    key: keyOf({ address: address.toRawString(), proof: { ...proof, publicKey: toHex(publicKey), walletStateInit } }),
    ...referral,
  };
}

/** A Solana address is its public key. */
export const solanaAuthParams = (address: string, proof: Proof, isTestnet: boolean): NuvelaAuthParams => ({
  stack: 'solana',
  network: `solana-${solanaNetworkName({ isTestnet })}`,
  key: keyOf({ address, proof: { ...proof, publicKey: address } }),
});

/** A software wallet sends both entries; a hardware wallet its TON entry, and no list. */
export type SignInRequest = NuvelaAuthParams | [ton: NuvelaAuthParams, solana: NuvelaAuthParams];

export async function fetchUserToken(params: SignInRequest, isTestnet: boolean): Promise<string> {
  const failure = 'Failed to fetch user token';
  const answer = await postToCardService('/v2/user/wallet/connect', params, isTestnet);
  const { token } = accepted<{ token?: unknown }>(answer, failure);
  // The type argument above checks nothing at run time. An absent, empty or non-text token has to
  // raise here, or it would be stored as a sign-in.
  if (typeof token !== 'string' || !token) throw new Error(failure);
  return token;
}
