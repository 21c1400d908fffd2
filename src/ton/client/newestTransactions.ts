import type { Address } from '../address';
import { fromBase64 } from '../bytes';
import type { Transaction } from '../tlb/transaction';
import type { TonClient4 } from './TonClient4';

/** The newest page of an account's transactions as of a block, the latest first. */
export async function newestTransactions(client: TonClient4, block: number, account: Address): Promise<Transaction[]> {
  const { last } = (await client.getAccountLite(block, account)).account;
  const page = last ? await client.getAccountTransactions(account, BigInt(last.lt), fromBase64(last.hash)) : [];
  return page.map(({ tx }) => tx);
}
