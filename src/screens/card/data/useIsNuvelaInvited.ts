import type { Address } from '@/ton/address';

export interface NuvelaInvite {
  /** The card offer may be shown. */
  allowed: boolean;
}

/** What the card service's invite check says of a wallet. Nothing until it is known. */
export const useIsNuvelaInvited = (_address: Address | undefined, _isTestnet: boolean): NuvelaInvite | undefined =>
  undefined;
