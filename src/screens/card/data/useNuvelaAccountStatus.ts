import type { Address } from '@/ton/address';

export const NuvelaUserState = {
  /** The app has no token that the service accepts. */
  NeedEnrollment: 'need-enrollment',
  NeedPhone: 'need-phone',
  NoRef: 'no-ref',
  NeedKyc: 'need-kyc',
  NeedEmail: 'need-email',
  Ok: 'ok',
} as const;
export type NuvelaUserState = (typeof NuvelaUserState)[keyof typeof NuvelaUserState];

export interface NuvelaAccountStatus {
  state: NuvelaUserState;
  /** Of the card service. Absent before the enrolment. */
  token?: string;
}

/** How far a wallet's holder is with the card service. Null until it is known, and without an address. */
export const useNuvelaAccountStatus = (_address: Address | string | undefined): NuvelaAccountStatus | null => null;
