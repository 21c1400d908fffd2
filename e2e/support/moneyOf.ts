/*
 * Counts what the phone's owner holds, and compares two such counts. moneyOf reads the local
 * network's world itself, not what the app shows, and puts each amount under a text that says
 * whose it is and what it is. spent looks up the earlier count's texts in the later one, so they
 * have to stay the same from one count to the next.
 */
import type { Address } from '@/ton/address';
import { parseUnits } from '@/ton/coins';
import { balanceOf } from '../../localnet/card/accounts';
import { cardService } from '../../localnet/card/users';
import { hardwareAccounts } from '../../localnet/hardware/models';
import { nextSeqno, sampleWallets } from '../../localnet/people';
import { payerOf } from '../../localnet/solana/payers';
import { solanaChain } from '../../localnet/solana/SolanaChain';
import { listedTokens, readTokenAccount, tokenAccountOf } from '../../localnet/solana/tokens';
import { holdingOf, positionOf } from '../../localnet/staking/nominator';
import { booksOf } from '../../localnet/staking/pools';
import type { Localnet } from '../../localnet/start';
import { jettonsOf } from '../../localnet/ton/jettons';
import { phraseWallet } from './phrase';

/** Of the phone's owner, whichever of them are on the phone. */
export const ownWallets: Record<string, Address> = {
  'another phrase': phraseWallet,
  ...Object.fromEntries(
    Object.entries({ ...sampleWallets, ...hardwareAccounts }).map(([name, { wallet }]) => [name, wallet.address]),
  ),
};

/** All that the phone's owner has on both networks, by what it is, and how often each wallet has signed. */
export function moneyOf({ world }: Localnet): Map<string, bigint> {
  // Each entry keeps the unit of its own asset, so amounts are only comparable under the same key.
  const money = new Map<string, bigint>();

  for (const network of ['mainnet', 'testnet'] as const) {
    const chain = world.ton[network];
    const { nominators, locks } = booksOf(world, network);
    for (const [name, address] of Object.entries(ownWallets)) {
      const note = (what: string, amount: bigint) => money.set(`${network} ${name}: ${what}`, amount);
      const { type, balance: coins, currencies } = chain.account(address);
      // The seqno rises when the wallet sends, which shows a signature even if no balance fell. A
      // wallet that isn't active counts as 0.
      note('signed', type === 'active' ? BigInt(nextSeqno(chain, address)) : 0n);
      note('coins', coins);
      for (const [id, amount] of Object.entries(currencies)) note(`currency ${id}`, amount);
      for (const { master, balance } of jettonsOf(chain, address)) note(`jetton ${master}`, balance);
      for (const pool of nominators) note(`stake in ${pool.name}`, holdingOf(positionOf(pool, address)));
      note('locked USDe', locks.get(address.toRawString())?.balance ?? 0n);
    }

    const solana = solanaChain(world, network);
    // One Solana address, taken from the V5R1 wallet, is read on both networks.
    const { address } = payerOf(sampleWallets.v5R1);
    money.set(`${network} Solana: coins`, solana.balance(address));
    for (const { address: mint, symbol } of listedTokens[network]) {
      // Without a token account the amount is 0, so one that disappears counts as a loss.
      const amount = readTokenAccount(solana.machine, tokenAccountOf(address, mint))?.amount ?? 0n;
      money.set(`${network} Solana: ${symbol}`, amount);
    }
  }

  for (const { userId, accounts, prepaidCards } of cardService(world).users) {
    for (const account of accounts) money.set(`${userId}: ${account.id}`, balanceOf(world, account));
    // In hundredths: 12.34 becomes 1234n.
    for (const { id, fiatBalance } of prepaidCards) money.set(`${userId}: ${id}`, parseUnits(fiatBalance, 2));
  }
  return money;
}

/** What has become less, and wallets that have signed. Whoever likes may pay the owner meanwhile. */
export const spent = (before: Map<string, bigint>, after: Map<string, bigint>): string[] =>
  [...before].flatMap(([what, amount]) => {
    // A key that is gone counts as 0; one that is new in the later count is ignored.
    const now = after.get(what) ?? 0n;
    // Coins going from 500 to 700 pass, from 500 to 499 they are reported. "signed" is reported on
    // any change, such as 3 to 4.
    return now < amount || (what.endsWith('signed') && now > amount) ? [`${what}: ${amount} -> ${now}`] : [];
  });
