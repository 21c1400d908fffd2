import type { Network } from '@/core/network';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { isBehind, type StreamBlock } from '@/ton/postTransfer';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import { type WalletState, walletState } from '@/ton/wallets/walletState';
import type { StoredWallet } from './storedTransfers';

/** By so many blocks the stream may be behind a node. */
const STREAM_LAG = 25;

/** A wallet as its next transfer has to know it. */
export interface SigningState extends WalletState {
  block: number;
  /** Unix seconds by the node's clock. */
  now: number;
}

/** What knows the chain, and the time. */
export interface ChainSources {
  client(network: Network): TonClient4;
  newestBlock(network: Network): StreamBlock | undefined;
  clock: { now(): number };
}

/** Whether the state is from before the wallet's last outcome: it would show a sequence number that is used up. */
export const isOutdated = (
  state: Pick<SigningState, 'block' | 'now'>,
  { lastSeen }: Pick<StoredWallet, 'lastSeen'>,
): boolean => !!lastSeen && isBehind(state, lastSeen);

/** As the node has it at its last block, or at `notBefore`. Raises for answers that are outdated, or don't belong together. */
export async function readSigningState(
  contract: WalletContract,
  wallet: Pick<StoredWallet, 'network' | 'lastSeen'>,
  sources: ChainSources,
  notBefore = 0,
): Promise<SigningState> {
  const node = sources.client(wallet.network);
  const latest = await node.getLastBlock();
  const block = Math.max(latest.last.seqno, notBefore);
  const now = timeAt(block, latest.now, sources.newestBlock(wallet.network), sources.clock);
  if (isOutdated({ block, now }, wallet)) throw new Error('The node is behind the last transfer');
  const provider = node.providerAt(block, contract.address);
  const whole = provider.getState();
  const [{ account }, { balance, last }, seqno] = await Promise.all([
    node.getAccountLite(block, contract.address),
    whole,
    contract.getSeqno({ ...provider, getState: () => whole }),
  ]);
  const state = walletState(account, seqno);
  // Looked for after a later transaction than the wallet's last one, a transfer that has landed would count as lost.
  if (state.balance !== balance || state.lastLt !== (last?.lt ?? 0n)) {
    throw new Error('The answers contradict each other');
  }
  // Only a get-method's answer says of which block it is, and a new wallet's number needs none.
  if (account.state.type !== 'active') await node.runMethod(block, contract.address, 'seqno');
  return { ...state, block, now };
}

/**
 * Of the node's clock, the stream's and the phone's the middle one: any of them may be wrong, and a transfer that was signed
 * for a year too long could bar its wallet for as long.
 */
function timeAt(block: number, now: number, newest: StreamBlock | undefined, phone: ChainSources['clock']): number {
  if (!newest || block > newest.seqno + STREAM_LAG) return now;
  return [now, newest.lastUtime, Math.floor(phone.now() / 1000)].sort((one, other) => one - other)[1]!;
}
