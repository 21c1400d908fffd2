/*
 * Gives a new world its contents by letting events happen on the chain one after another.
 * Documents, names and jettons come first, then the dated history of `me`, then the other wallets,
 * the testnet and staking. `play` moves the one shared clock and waits for the messages, so the
 * ages passed to it must never grow from one call to the next. Balances that have to be round are
 * settled last, by `fillUp`.
 */
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { internal, type Message } from '@/ton/tlb/message';
import { loadTransaction, type Transaction } from '@/ton/tlb/transaction';
import type { Control } from './control';
import { hardwareAccounts } from './hardware/models';
import { type Person, people, sampleWallets, sendFrom } from './people';
import { seedSolana } from './solana/seed';
import { seedStaking } from './staking/seed';
import { dollarMaster } from './ton/genesis';
import { jettonTransfer, walletOf } from './ton/jettons';
import { registerName } from './ton/names';
import type { World } from './world';

const DAY = 86_400;

/** Seconds that a new world looks back on. */
export const historyLength = 40 * DAY;

/** Known to the app as a savings jetton. */
const SAVINGS = 'EQDNhy-nxYFgUqzfUzImBEP67JqsyMIcyk2S5_RwNNEYku0k';
const EXTRA_CURRENCY = 100;

/** Those that only the hardware wallet holds, with their prices. */
const moreTokens = [
  ['Lighthouse', 'LAMP', 0.8],
  ['Night Train', 'RAIL', 0.5],
  ['Orchard', 'PEAR', 0.25],
] as const;

const { alice, boris, spammer, restricted, exchange, changelly } = people;
const { v5R1: me, v5R1Testnet, v4R2, v3R2, v1R1 } = sampleWallets;

const textOf = ({ wallet }: Person) => wallet.address.toString();

/**
 * A string counts whole coins and a bigint the smallest unit: '120' becomes 120000000000n, while
 * 1n stays as it is. Without bounce the money stays even on an address that has no contract yet,
 * as with a wallet's first payment.
 */
const payment = (to: Person, reza: string | bigint, comment?: string): Message =>
  internal({
    to: to.wallet.address,
    value: typeof reza === 'bigint' ? reza : toNano(reza),
    bounce: false,
    body: comment ? commentBody(comment) : undefined,
  });

/** What the contract's code cost when it took money. Null if this transaction did something else. */
const gasOfReceipt = ({ inMessage, description }: Transaction): bigint | null =>
  inMessage?.info.type === 'internal' && description.type === 'generic' && description.computePhase.type === 'vm'
    ? description.computePhase.gasFees
    : null;

/**
 * Fills a new world: the wallets of the sample phrase, people, tokens, names and a history of 40 transactions, all of it
 * played through the chain. It runs before anybody can see the world, whose clock stands at the history's beginning.
 */
export async function seed(world: World, control: Control): Promise<void> {
  seedSolana(world);
  const chain = world.ton.mainnet;
  // Taken once, before the clock moves, since `world.now()` gives a later time after each step.
  const end = world.now() + historyLength;

  /** Lets something happen so many days before now, and waits until all its messages have arrived. */
  const play = async (daysAgo: number, event: () => unknown) => {
    // The step is measured from the present clock, not from the previous event. With the clock
    // still at the beginning, 39.8 days ago is 3438720 seconds before the end, which moves it on
    // by 17280. Rounding keeps the seconds whole.
    world.advance(end - Math.round(daysAgo * DAY) - world.now());
    await event();
    await control.blocks();
  };
  const send = (from: Person, ...messages: Message[]) => sendFrom(chain, from, world.now(), ...messages);
  // Amounts are strings in the smallest unit. `more` turns the gift into a jetton or an extra
  // currency, or moves it to the other network.
  const give = (to: Person, amount: string, more: object = {}) =>
    control.fund({ address: textOf(to), amount, ...more });

  // Takes whole dollars: 1500n becomes 1500000000n at six decimals. The sender must have received
  // enough of them in an earlier event.
  const dollars = (sender: Person, to: Person, amount: bigint, comment: string) => {
    const from = sender.wallet.address;
    const wallet = walletOf(chain, dollarMaster.mainnet, from)!;
    send(sender, jettonTransfer({ wallet, from, to: to.wallet.address, amount: amount * 1_000_000n, comment }));
  };

  /** Leaves exactly this much on an account that has had a payment in this very second, so that it owes no storage. */
  const fillUp = (from: Person, to: Person, reza: string, comment: string) => {
    const { balance, last } = chain.account(to.wallet.address);
    // Looks for the gas fee of a recent receipt among up to ten transactions, to foretell what the
    // coming payment will cost. The comparison with null lets a fee of zero count. The account
    // needs at least one such receipt, or the `!` marks don't hold.
    const fee = chain
      .transactions(to.wallet.address, last!.lt, last!.hash, 10)
      .map((cell) => gasOfReceipt(loadTransaction(cell.beginParse())))
      .find((gas) => gas !== null);
    // The fee is added because the receiver pays it out of what arrives. With 100 on the account,
    // a goal of 250 and a fee of 0.1, 150.1 is sent: 100 + 150.1 - 0.1 = 250.
    send(from, payment(to, toNano(reza) - balance + fee!, comment));
  };

  // Creates the masters before any event hands out their tokens. The savings jetton has a fixed
  // address and needs no returning. The imitation shares symbol and decimals with the real dollar,
  // but is not verified.
  const tokens = async () => {
    const verified = { verified: true };
    await control.jetton({ name: 'Staked REZA', symbol: 'stREZA', usd: 2.7, address: SAVINGS, ...verified });
    const coffee = await control.jetton({ name: 'Coffee Club', symbol: 'BEAN', decimals: 2, usd: 0.35, ...verified });
    const paper = await control.jetton({ name: 'Paper Boat', symbol: 'BOAT', usd: 0.004, image: '' });
    const lost = '/pictures/lost';
    const imitation = await control.jetton({ name: 'Tether USD', symbol: 'USD₮', decimals: 6, image: lost });
    return { coffee: coffee.address, paper: paper.address, imitation: imitation.address };
  };

  await control.document({
    name: 'config',
    value: { wallets: { restrict_send: [textOf(restricted)], spam: [textOf(spammer)] } },
  });
  await control.serviceAddress({ address: textOf(changelly), service: 'changelly', type: 'payout' });
  registerName(chain, 'alice', alice.wallet.address);
  registerName(chain, 'boris', boris.wallet.address);
  const { coffee, paper, imitation } = await tokens();
  // Everybody who pays later gets 5000 coins here first, and boris 9000 dollars, of which he sends
  // 1500 on. These gifts must stay ahead of the history.
  await play(40, async () => {
    for (const person of [alice, boris, spammer, exchange, changelly]) await give(person, '5000000000000');
    await give(restricted, '1000000000');
    for (const person of [boris, changelly]) await give(person, '9000000000', { jetton: `${dollarMaster.mainnet}` });
  });

  // From here to the last `fillUp` for `me`, an event added or removed changes the 40 transactions
  // that the seed test counts.
  await play(39.8, () => send(exchange, payment(me, '120', 'Withdrawal 20418')));
  await play(39.2, () => send(me, payment(alice, '12', 'Concert tickets')));
  await play(38.4, () => send(alice, payment(me, '2.5', 'You paid too much')));
  await play(37.1, () => send(me, payment(exchange, '20', '8412073')));
  await play(35.7, () => send(boris, payment(me, '30', 'Half of the rent')));
  await play(34.9, () => dollars(boris, me, 1500n, 'For the bicycle'));
  await play(33.6, () => dollars(me, alice, 200n, 'Summer house'));
  // As a bigint this is one smallest unit, not one coin.
  await play(32.3, () => send(spammer, payment(me, 1n, 'You have won 5,000 REZA! Claim at prize.invalid')));
  await play(30.9, () => send(alice, payment(me, '40', 'Design of the poster')));
  await play(29.5, () =>
    send(me, payment(alice, '3', 'Your share'), payment(boris, '3', 'Your share'), payment(exchange, '5', '8412073')),
  );
  // The jetton's master has no use for this message and sends the money back.
  await play(28.2, () => send(me, internal({ to: dollarMaster.mainnet, value: toNano('1'), body: unknownRequest })));
  await play(27.0, () => send(me, payment(boris, '8', 'Lunch')));
  await play(25.7, () => send(boris, payment(me, '4.2', 'Pizza')));
  await play(24.1, () => dollars(me, boris, 50n, 'Thank you!'));
  await play(22.6, () => send(spammer, payment(me, 1n, 'Airdrop! Only today: gift.invalid')));
  await play(21.3, () => send(alice, payment(me, '25')));
  await play(20.1, () => send(me, payment(exchange, '15', '8412073')));
  await play(18.8, () => send(me, payment(alice, '1.25', 'Coffee')));
  await play(17.4, () => send(boris, payment(me, '30', 'Half of the rent')));
  await play(16.2, () => send(me, payment(boris, '10')));
  await play(14.9, () => give(me, '42000000000', { jetton: SAVINGS, comment: 'Staked' }));
  // BEAN has two decimals, so this is 250 of them.
  await play(13.5, () => give(me, '25000', { jetton: coffee, comment: 'Welcome to the club' }));
  await play(12.3, () => give(me, '5000000000', { jetton: imitation, comment: 'Swap now at usd.invalid' }));
  await play(11.6, () => give(me, '1000000000000', { jetton: paper }));
  await play(11.0, () => send(alice, payment(me, '6.4', 'Books')));
  await play(9.8, () => send(me, payment(alice, '9', 'Birthday present')));
  await play(8.7, () => give(me, '1500000000', { currency: EXTRA_CURRENCY }));
  await play(7.5, () => send(changelly, payment(me, '40')));
  await play(6.6, () => send(me, payment(boris, '2')));
  await play(5.4, () => send(alice, payment(me, '0.5', 'Parking')));
  await play(4.3, () => send(me, payment(alice, '1.5'), payment(boris, '1.5')));
  await play(3.1, () => send(boris, payment(me, '12', 'Train')));
  await play(2.2, () => send(me, payment(alice, '3.3', 'Cinema')));
  await play(1.6, () => send(me, payment(boris, '0.75', 'Ice cream')));
  await play(1.1, () => send(alice, payment(me, '5', 'Taxi')));
  await play(0.7, () => send(me, payment(exchange, '6', '8412073')));
  // Besides its place in the history, this gives the next line what it needs: a fresh receipt at
  // the same age, whose gas fee `fillUp` can read.
  await play(0.3, () => send(spammer, payment(me, 1n, 'Your wallet is at risk! Check it at safe.invalid')));
  // Brings the balance to exactly 250. A later mainnet payment from or to `me` would spoil it.
  await play(0.3, () => fillUp(boris, me, '250', 'Now we are even'));

  // The four steps leave v1R1 active with exactly 1 coin. It gets 3 and sends 2.5, which puts its
  // contract on the chain; the 0.1 then provides the receipt that `fillUp` looks for. All share
  // one age, so that no storage fee comes between.
  await play(0.2, () => give(v1R1, '3000000000'));
  await play(0.2, () => send(v1R1, payment(alice, '2.5')));
  await play(0.2, () => send(alice, payment(v1R1, '0.1', 'Found in a drawer')));
  await play(0.2, () => fillUp(alice, v1R1, '1', 'There was more'));
  await play(0.1, async () => {
    const hold = (jetton: string, amount: string) => give(hardwareAccounts.first, amount, { jetton });
    await hold(dollarMaster.mainnet.toString(), '80000000');
    await hold(coffee, '4000');
    await hold(paper, '300000000000');
    for (const [name, symbol, usd] of moreTokens) {
      // Each master must exist before its tokens can be given, hence one at a time.
      await hold((await control.jetton({ name, symbol, usd, verified: true })).address, '12000000000');
    }
    await give(hardwareAccounts.first, '25000000000');
    await give(hardwareAccounts.second, '3000000000');
    await give(v4R2, '12500000000');
    // This wallet never sends anything here, so it stays uninit, as the seed test expects.
    await give(v3R2, '3000000000');
  });

  const testnet = { network: 'testnet' } as const;
  await give(v5R1Testnet, '100000000000', testnet);
  await give(v5R1Testnet, '500000000', { ...testnet, jetton: dollarMaster.testnet.toString() });
  await give(hardwareAccounts.testnet, '7000000000', testnet);
  // The `blocks()` inside `play` names no network, so the testnet's gifts need this call of their
  // own.
  await play(0, () => control.blocks(testnet));
  await play(0, () => seedStaking(world, control));
  await control.blocks({ count: 1 });
}

/** Card accounts, an invitation and a question, for whoever tries the app. */
export async function seedByHand(control: Control): Promise<void> {
  await control.cardUser({ address: textOf(me), sample: true });
  await control.cardInvite({ answer: { allowed: true } });
  await control.walletRequest({ from: 'alice', to: textOf(me), whenWatched: true });
}

/**
 * A 32-bit operation and a 64-bit query number, the usual head of a TON message body. It is
 * defined below its use, which works because `seed` runs only after the module has loaded.
 */
const unknownRequest = beginCell().storeUint(0x5eed, 32).storeUint(0, 64).endCell();
