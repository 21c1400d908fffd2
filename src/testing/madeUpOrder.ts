import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { friend, owner } from './madeUpHistory';

/** For tests: 25 REZA into USDT, unpaid. */
export const madeUpOrder = (changes: Partial<ChangellyTransaction> = {}): ChangellyTransaction => ({
  id: 'one',
  status: 'waiting',
  network: 'ton',
  fromCurrency: 'ton',
  toCurrency: 'usdton',
  amountExpectedTo: '49.5',
  amountExpectedFrom: '25',
  exchangeRate: '0.5',
  payinAddress: friend.toString({ bounceable: false }),
  payoutAddress: owner.toString(),
  networkFee: '0.1',
  createdAt: '2030-01-01T00:00:00Z',
  error: null,
  expiresAt: '2030-01-01T01:00:00Z',
  ...changes,
});
