/*
 * Runs a fixed list of payments on a world's Solana machine, so that a localnet starts with a
 * wallet that already has a past. Each event is a payer with its instructions and goes to
 * `chain.act` as it stands. The preparations run first and at one moment, since they hand out the
 * coins that the other people later send. The history follows, with the clock moved on before each
 * event. A closing payment is worked out from the balance on the chain, and then the clock returns
 * to where it began.
 */
import type { Address, Instruction } from '@solana/kit';
import { parseUnits, toNano } from '@/ton/coins';
import { people, sampleWallets } from '../people';
import type { World } from '../world';
import { hasMachine } from './machine';
import { minting, type Payer, payerNamed, payerOf, solTransfer, tokenTransfer, treasury } from './payers';
import { solanaChain } from './SolanaChain';
import { LISTED_DECIMALS, mints, placeMint } from './tokens';

const DAY = 86_400;

export const solanaPeople = {
  me: payerOf(sampleWallets.v5R1),
  alice: payerOf(people.alice),
  boris: payerOf(people.boris),
  exchange: payerOf(people.exchange),
  spammer: payerOf(people.spammer),
  stranger: payerNamed('stranger'),
};
const { me, alice, boris, exchange, spammer, stranger } = solanaPeople;

/** No list knows it. It has 4 decimals. */
export const airdroppedMint = payerNamed('airdrop').address;

type Event = [payer: Payer, ...instructions: Instruction[]];

/**
 * Right only for mints with 6 decimals: '18.5' becomes 18_500_000n. Amounts of the airdropped
 * mint, which has 4, are therefore written raw: 77_770_000n is 7,777 tokens.
 */
const units = (amount: string) => parseUnits(amount, LISTED_DECIMALS);
const sol = (from: Payer, to: Payer, amount: string): Event => [
  from,
  solTransfer(from.address, to.address, toNano(amount)),
];
const token =
  (mint: Address) =>
  (from: Payer, to: Payer, amount: string): Event => [
    from,
    ...tokenTransfer(from.address, to.address, mint, units(amount)),
  ];
const [usdc, usdy, gold] = [token(mints.usdc), token(mints.usdy), token(mints.xaut0)];

const preparations: Event[] = [
  ...[alice, boris, exchange, spammer].map((person) => sol(treasury, person, '1000')),
  ...[alice, boris, exchange, spammer].map(
    (person): Event => [treasury, ...minting(person.address, mints.usdc, units('5000'))],
  ),
  [
    treasury,
    ...minting(exchange.address, mints.usdy, units('5000')),
    ...minting(exchange.address, mints.xaut0, units('5')),
  ],
  [treasury, ...minting(spammer.address, airdroppedMint, 10n ** 12n)],
];

/** About one a day. With the last payment, which evens the balance out, they are 40. */
const history: Event[] = [
  sol(exchange, me, '3'),
  usdc(exchange, me, '200'),
  sol(me, alice, '0.25'),
  sol(boris, me, '0.4'),
  usdc(me, alice, '35'),
  sol(me, boris, '0.12'),
  usdy(exchange, me, '100'),
  sol(alice, me, '0.05'),
  sol(me, exchange, '0.8'),
  usdc(boris, me, '18.5'),
  sol(me, alice, '0.3'),
  gold(exchange, me, '0.02'),
  sol(boris, me, '0.15'),
  usdc(me, boris, '42'),
  sol(me, boris, '0.07'),
  sol(alice, me, '0.6'),
  [treasury, ...minting(me.address, mints.usdy, units('20'))],
  sol(me, exchange, '0.5'),
  usdc(alice, me, '12'),
  sol(me, alice, '0.18'),
  sol(exchange, me, '0.75'),
  sol(me, boris, '0.33'),
  usdc(me, exchange, '50'),
  sol(boris, me, '0.02'),
  sol(me, alice, '0.45'),
  usdc(boris, me, '30'),
  sol(alice, me, '0.1'),
  sol(me, boris, '0.2'),
  usdc(me, alice, '8.51'),
  sol(me, exchange, '0.6'),
  sol(boris, me, '0.35'),
  sol(me, alice, '0.09'),
  sol(alice, me, '0.22'),
  sol(me, boris, '0.16'),
  // More than there is: it fails, and costs its fee.
  sol(me, alice, '40'),
  sol(me, alice, '0.4'),
  [
    spammer,
    ...tokenTransfer(spammer.address, me.address, mints.usdc, units('0.01')),
    ...tokenTransfer(spammer.address, stranger.address, mints.usdc, units('1000')),
    ...tokenTransfer(spammer.address, me.address, airdroppedMint, 77_770_000n),
  ],
  sol(boris, me, '0.11'),
  sol(me, alice, '0.28'),
];

/** Leaves the sample wallet 2 SOL, 125 USDC, 120 USDY and 0.02 XAUt0. The clock stands 40 days back, before and after. */
export function seedSolana(world: World): void {
  // Without the machine nothing is placed and the clock isn't touched.
  if (!hasMachine) return;
  const chain = solanaChain(world);
  const start = world.now();
  // The mint has to exist before the preparations, whose last event mints from it.
  placeMint(chain.machine, airdroppedMint, treasury.address, 4);
  for (const event of preparations) chain.act(...event);
  for (const event of history) {
    // 0.98 of a day is 84,672 seconds, so the 40 steps, with the one before the closing payment,
    // span 39.2 days and stay within 40.
    world.advance(Math.round(0.98 * DAY));
    chain.act(...event);
  }
  world.advance(Math.round(0.98 * DAY));
  // The transfers alone leave 5.75 - 4.73 = 1.02 SOL, and fees take a little more, so the
  // difference is read from the chain. Boris sends it and is also the payer here: a fee on the
  // sample wallet would leave it below 2 SOL.
  chain.act(boris, solTransfer(boris.address, me.address, toNano('2') - chain.balance(me.address)));
  // A negative step, which takes back all the advances at once.
  world.advance(start - world.now());
}
