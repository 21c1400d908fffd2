import type { Address } from '@/ton/address';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { type WalletState, walletState } from '@/ton/wallets/walletState';

/** 0 where no deployed wallet answers. For estimates: what is signed takes its number from `prepareSigning`. */
export async function fetchSeqno(client: TonClient4, block: number, address: Address): Promise<number> {
  const { exitCode, result } = await client.runMethod(block, address, 'seqno');
  if (exitCode !== 0 && exitCode !== 1) return 0;
  const [first] = result;
  if (first?.type !== 'int') throw new Error('Invalid response');
  return Number(first.value);
}

/** All that an estimate needs of the sender. */
export async function fetchWalletState(client: TonClient4, block: number, address: Address): Promise<WalletState> {
  const [{ account }, seqno] = await Promise.all([
    client.getAccountLite(block, address),
    fetchSeqno(client, block, address),
  ]);
  return walletState(account, seqno);
}
