import { randomInt } from 'node:crypto';
import type { Localnet } from '../../localnet/start';

interface Wanted {
  /** Gets the payout. */
  wallet: string;
  fromCurrency?: string;
  network?: string;
  toCurrency?: string;
  amount?: string;
}

/** Makes an order as another device would. Without further word it changes 25 REZA into USDT. */
export async function placeOrder({ urls, control }: Localnet, wanted: Wanted) {
  const usual = { fromCurrency: 'ton', network: 'ton', toCurrency: 'usdton', amount: '25', isTestnet: false };
  const body = JSON.stringify({ ...usual, idempotencyKey: `${randomInt(2 ** 40)}`, ...wanted });
  const answer = await fetch(`${urls.service}/changelly/transaction/create`, { method: 'POST', body });
  if (!answer.ok) throw new Error(await answer.text());
  return (await control.exchangeOrders()).at(-1)!;
}
