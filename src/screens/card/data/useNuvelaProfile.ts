import type { Address } from '@/ton/address';

export interface NuvelaProfile {
  userId: string;
  email?: string | null;
  phone?: string | null;
  firstName?: string | null;
  middleName?: string | null;
  lastName?: string | null;
}

/** Who a wallet's holder is to the card service. Null until it is known, and without an address. */
export const useNuvelaProfile = (_address: Address | string | undefined): NuvelaProfile | null => null;
