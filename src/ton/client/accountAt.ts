import type { Address } from '../address';
import type { AccountInfo } from './answers';
import type { TonClient4 } from './TonClient4';

/**
 * An account as it was at a block, for what can't be undone. Raises for an older answer: a lite one doesn't say of which block
 * it is, while a whole one and a get-method do.
 */
export async function fetchAccountAt(
  client: TonClient4,
  seqno: number,
  address: Address,
): Promise<AccountInfo['account']> {
  const [{ account, block }, { shardBlock }] = await Promise.all([
    client.getAccount(seqno, address),
    client.runMethod(seqno, address, 'seqno'),
  ]);
  if (block.workchain === shardBlock.workchain && block.seqno < shardBlock.seqno)
    throw new Error('The answer is of an older block');
  return account;
}
