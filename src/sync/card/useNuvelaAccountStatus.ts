import { queryOptions, useQuery } from '@tanstack/react-query';
import { type Network, useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { queries } from '../cache/queries';
import { guardRead } from './guardRead';
import { dropRefusedToken, openNuvelaToken, useNuvelaToken } from './nuvelaToken';
import { polled, useOwner } from './polling';
import { accepted, postToCardService } from './postToCardService';

export const NuvelaUserState = {
  /** The app has no token that the service accepts. The service never sends it. */
  NeedEnrollment: 'need-enrollment',
  NeedPhone: 'need-phone',
  NoRef: 'no-ref',
  NeedKyc: 'need-kyc',
  NeedEmail: 'need-email',
  Ok: 'ok',
} as const;
export type NuvelaUserState = (typeof NuvelaUserState)[keyof typeof NuvelaUserState];

/** As the service sends it, unchecked. */
export interface NuvelaUserStateRecord {
  state: NuvelaUserState;
  /** Only with "need-kyc". */
  kycStatus?: {
    applicantStatus?: { review: { reviewStatus: string } } | null;
    completed?: boolean | null;
    result?: 'GREEN' | 'RED' | null;
  } | null;
  notificationSettings?: { enabled: boolean };
  suspended?: boolean;
}

export interface NuvelaAccountStatus extends NuvelaUserStateRecord {
  /** Absent before the enrolment, and while the device key can't be read. */
  token?: string;
}

export async function fetchUserState(token: string, isTestnet: boolean): Promise<NuvelaUserStateRecord | undefined> {
  const answer = await postToCardService('/account/state', { token }, isTestnet);
  return accepted<{ state?: NuvelaUserStateRecord }>(answer, 'Failed to fetch account state').state;
}

async function readStatus(address: string, isTestnet: boolean): Promise<NuvelaUserStateRecord> {
  const token = openNuvelaToken(address);
  if (!token) return { state: NuvelaUserState.NeedEnrollment };
  const place = 'useNuvelaAccountStatus:fetchUserState';
  const record = await guardRead(fetchUserState(token, isTestnet), { address, token, place, extra: { isTestnet } });
  if (!record) dropRefusedToken(address, token);
  // An answer holds only for the token that is still the wallet's.
  return record && openNuvelaToken(address) === token ? record : readStatus(address, isTestnet);
}

/** Its answer is saved on the device, so it never holds the token. */
export const nuvelaStatusQuery = (address: string, { isTestnet }: Network) =>
  queryOptions({
    queryKey: queries.nuvela(address).status,
    queryFn: () => readStatus(address, isTestnet),
    enabled: address !== '',
    ...polled(15_000, 15_000),
  });

/** How far a wallet's holder is with the card service. Null until it is known, and without an address. */
export function useNuvelaAccountStatus(address: Address | string | undefined): NuvelaAccountStatus | null {
  const owner = useOwner(address);
  const { data } = useQuery(nuvelaStatusQuery(owner, useNetwork()));
  const token = useNuvelaToken(owner);
  if (!data) return null;
  return token && data.state !== NuvelaUserState.NeedEnrollment ? { ...data, token } : data;
}
