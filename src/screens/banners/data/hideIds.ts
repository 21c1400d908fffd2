import type { Address } from '@/ton/address';

/** What a closed banner is remembered by. Those with an address are closed for that wallet alone. */
export const hideIds = {
  dogs: 'quillon-x-dogs-banner',
  addressFormat: 'bounceable-format-update',
  w5: 'w5r1',
  solana: (solanaAddress: string) => `solana-banner-${solanaAddress}`,
  exchange: 'quillon-changelly-banner',
  /** Without the test flag on either network. */
  iban: (address: Address) => `iban-promo-${address.toString()}`,
  deposit: 'nuvela-changelly-banner',
  chat: 'ai-chat-banner',
};
