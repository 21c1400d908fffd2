import type { Address } from '../address';
import type { AccountInfo } from './answers';
import type { TonClient4 } from './TonClient4';

type Account = AccountInfo['account'];

const holdings = ({ balance, last }: Pick<Account, 'balance' | 'last'>) => JSON.stringify([balance, last]);

/**
 * An account as it was at a block, for what can't be undone. Raises for an older answer: a lite one doesn't say of which block
 * it is, while a whole one and a get-method do. And as any one answer may be wrong, two have to name the same holdings.
 */
export async function fetchAccountAt(client: TonClient4, seqno: number, address: Address): Promise<Account> {
  const [{ account, block }, lite, { shardBlock }] = await Promise.all([
    client.getAccount(seqno, address),
    client.getAccountLite(seqno, address),
    client.runMethod(seqno, address, 'seqno'),
  ]);
  if (block.workchain === shardBlock.workchain && block.seqno < shardBlock.seqno)
    throw new Error('The answer is of an older block');
  if (holdings(account) !== holdings(lite.account)) throw new Error('The answers contradict each other');
  return account;
}

/** The same at the newest block, which is none before `notBefore`. */
export async function fetchAccountNow(client: TonClient4, address: Address, notBefore = 0): Promise<Account> {
  const { seqno } = await client.getNewestBlock();
  return fetchAccountAt(client, Math.max(seqno, notBefore), address);
}
