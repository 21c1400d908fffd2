import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';

/** An open account at the card service, as either of its lists gives it. It takes coins. */
export const madeUpCardAccount = (changes: Partial<GeneralNuvelaAccount> = {}): GeneralNuvelaAccount => ({
  id: '1',
  address: null,
  accountIndex: 1,
  balance: '0',
  cryptoCurrency: { ticker: 'TON', decimals: 9 },
  network: 'ton-mainnet',
  contract: 'ton.card.v8',
  state: 'ACTIVE',
  ...changes,
});
