import type { Address } from '@/ton/address';
import { readComment } from '@/ton/comment';
import { loadTransaction } from '@/ton/tlb/transaction';
import type { Localnet } from '../../localnet/start';
import { dollarMaster } from '../../localnet/ton/genesis';
import { readWallet, walletOf } from '../../localnet/ton/jettons';

// What has really happened on mainnet, whatever the app says.

export const accountOf = ({ world }: Localnet, address: Address) => world.ton.mainnet.account(address);

export const dollarWallet = ({ world }: Localnet, owner: Address) =>
  walletOf(world.ton.mainnet, dollarMaster.mainnet, owner)!;

export const dollarsOf = (localnet: Localnet, owner: Address): bigint =>
  readWallet(localnet.world.ton.mainnet, dollarWallet(localnet, owner))?.balance ?? 0n;

/** The last twenty, newest first. */
export function transactionsOf({ world }: Localnet, address: Address) {
  const chain = world.ton.mainnet;
  const { lt, hash } = chain.account(address).last!;
  return chain.transactions(address, lt, hash, 20).map((cell) => loadTransaction(cell.beginParse()));
}

/** The amounts that have reached an account with this comment. */
export const received = (localnet: Localnet, address: Address, comment: string): bigint[] =>
  transactionsOf(localnet, address).flatMap(({ inMessage }) =>
    inMessage?.info.type === 'internal' && readComment(inMessage.body) === comment ? [inMessage.info.value.coins] : [],
  );

/** All messages that an account has sent, the first at the beginning. */
export const sentBy = (
  localnet: Localnet,
  address: Address,
): { to: string; amount: bigint; comment: string | null }[] =>
  transactionsOf(localnet, address)
    .reverse()
    .flatMap(({ outMessages }) => outMessages)
    .map(({ info, body }) => {
      if (info.type !== 'internal') throw new Error('No payment');
      return { to: info.dest.toString(), amount: info.value.coins, comment: readComment(body) };
    });
