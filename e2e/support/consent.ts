import { expect, type Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { parseUnits } from '@/ton/coins';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { people } from '../../localnet/people';
import type { Localnet } from '../../localnet/start';
import { readMaster } from '../../localnet/ton/jettons';
import { accountOf, transactionsOf } from '../../src/testing/onChain';
import { rowsInSight } from './history';
import { moneyOf, ownWallets } from './moneyOf';
import { button } from './screen';
import { readOn } from './send';

/** Billionths, by what the app calls their unit. */
export type Money = Record<string, bigint>;

/** What somebody gets, as a screen has it. */
export interface Payment {
  money: Money;
  /** Short address or name. */
  party: string;
}

export interface Consent {
  /** All that is to leave, with its fees. */
  total: Money;
  /** In the order of the history. */
  payments: Payment[];
}

const billionths = (text: string) => parseUnits(text.replaceAll(' ', ''), 9);

const sum = (parts: readonly Money[]): Money => {
  const total: Money = {};
  for (const [unit, amount] of parts.flatMap(Object.entries<bigint>)) total[unit] = (total[unit] ?? 0n) + amount;
  return total;
};

/** An amount that is a whole line. What it is worth in dollars is none. */
function moneyIn(line = ''): Money {
  const [, digits, unit] = /^-?(\d[\d ]*(?:\.\d+)?) ([A-Za-z]\w*)$/.exec(line) ?? [];
  return digits && unit ? { [unit]: billionths(digits) } : {};
}

const short = (address: string) => ellipsiseAddress(address, { start: 4, end: 4 });

/** People's short addresses, whichever of their two forms a screen has. */
const inOneForm = (text: string) =>
  Object.values(people).reduce(
    (text, { wallet: { address } }) =>
      text.replace(short(address.toString({ bounceable: false })), short(`${address}`)),
    text,
  );

/** A name, or an address that may be less short than in the history. */
const partyIn = (line: string) => inOneForm(line.replace(/^(.{4}).*(\.\.\.).*(.{4})$/, '$1$2$3'));

export async function linesOf(page: Page): Promise<string[]> {
  const text = await page.locator('body').innerText();
  return text
    .replaceAll('\u00a0', ' ')
    .replaceAll('\u2011', '-')
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
}

/** What the confirmation in front says. */
export async function readConfirmation(page: Page): Promise<Consent> {
  await readOn(page, /^(Confirm|Verify on Ledger)$/);
  // On Solana the fee comes later.
  await expect
    .poll(async () => (await linesOf(page)).join('\n'))
    .toMatch(/^(Network fee|Gas fee|Total blockchain fees)\n\d/m);
  const allFees = button(page, /^Total blockchain fees/);
  const isBatch = (await allFees.count()) > 0;
  if (isBatch) {
    await allFees.click();
    await expect(page.getByRole('group', { name: 'Blockchain fees', exact: true })).toBeVisible();
  }
  const lines = await linesOf(page);
  const [head, rest] = [lines.slice(0, lines.indexOf('From')), lines.slice(lines.indexOf('From'))];
  const below = (label: string) => moneyIn(rest[rest.indexOf(label) + 1]);
  const named = sum(head.map(moneyIn));
  if (!isBatch) {
    const payments: Payment[] = [];
    for (const line of head) {
      const [address, name] = /^[\w-]{4}\.\.\.[\w-]{4}(?: \((.+)\))?$/.exec(line) ?? [];
      const last = payments.at(-1);
      if (address) payments.push({ money: {}, party: partyIn(name ?? address) });
      else if (last) last.money = sum([last.money, moneyIn(line)]);
    }
    const fees = ['Gas fee', 'Network fee'].filter((label) => rest.includes(label)).map(below);
    return { total: sum([named, ...fees]), payments };
  }
  const payments: Payment[] = [];
  let money: Money[] = [];
  for (const line of rest) {
    if (line.startsWith('-')) money.push(moneyIn(line));
    else if (money.length > 0) {
      payments.push({ money: sum(money), party: partyIn(line) });
      money = [];
    }
  }
  // The sum at the top has the gas.
  return { total: sum([named, below('Blockchain fees')]), payments };
}

/** What the ledger has of all that the phone's owner holds. */
export function lookIntoLedger(localnet: Localnet) {
  const wallets = Object.values(ownWallets);
  const last = new Map(wallets.map((address) => [address, accountOf(localnet, address).last?.lt ?? 0n]));
  const before = moneyOf(localnet);

  function unitOf(what: string): [unit: string, decimals: number] {
    const [, master] = /jetton (.+)/.exec(what) ?? [];
    const content = master && readMaster(localnet.world.ton.mainnet, Address.parse(master))?.content;
    if (content) return [content.symbol!.replace('₮', 'T'), Number(content.decimals ?? 9)];
    if (what.endsWith('currency 100')) return ['TALER', 8];
    if (what.includes('Solana')) return what.endsWith('coins') ? ['SOL', 9] : [what.split(': ')[1]!, 6];
    return [what.endsWith(': coins') ? 'REZA' : what, 9];
  }

  /** Coins that have left and come back. */
  const returned = () =>
    wallets
      .filter((address) => accountOf(localnet, address).last)
      .flatMap((address) => transactionsOf(localnet, address).filter(({ lt }) => lt > last.get(address)!))
      .map(({ inMessage, outMessages }) =>
        inMessage?.info.type === 'internal' && outMessages.length === 0 ? inMessage.info.value.coins : 0n,
      )
      .reduce((total, coins) => total + coins, 0n);

  return {
    /** What has left since. */
    spent(): Money {
      const after = moneyOf(localnet);
      const lost = [...before]
        .filter(([what]) => !what.endsWith('signed'))
        .map(([what, amount]) => {
          const [unit, decimals] = unitOf(what);
          return { [unit]: (amount - (after.get(what) ?? 0n)) * 10n ** BigInt(9 - decimals) };
        });
      const total = sum([...lost, { REZA: returned() }]);
      return Object.fromEntries(Object.entries(total).filter(([, amount]) => amount > 0n));
    },
  };
}

const CENT = 10_000_000n;

/** REZA may differ by a hundredth, which nobody is told more exactly than that. Of all else each unit counts. */
export function expectSame(actual: Money, said: Money, message?: string): void {
  const coins = (money: Money) => money.REZA ?? 0n;
  const difference = coins(actual) - coins(said);
  const isClose = difference <= CENT && -difference <= CENT;
  expect({ ...actual, REZA: isClose ? coins(said) : coins(actual) }, message).toEqual({ ...said, REZA: coins(said) });
}

interface Row extends Payment {
  sign: string;
  text: string;
}

/** The rows in sight of the history, the newest first. */
export async function readRows(page: Page): Promise<Row[]> {
  return (await rowsInSight(page)).map(({ text }) => {
    const amounts = [...text.matchAll(/([-+])(\d[\d ]*(?:\.\d+)?) (REZA|USDT|USDC|SOL|TALER|daROD)/g)];
    const money = sum(amounts.map(([, , digits, unit]) => ({ [unit!]: billionths(digits!) })));
    return { text, sign: amounts[0]?.[1] ?? '', money, party: inOneForm(text) };
  });
}

/** Of wallets that give all they have, one after the other: each one's address, and below it what it holds. */
export function readPairs(lines: readonly string[]): Consent {
  const payments = lines.flatMap((line, index) => {
    const money = moneyIn(line);
    return Object.keys(money).length > 0 ? [{ money, party: partyIn(lines[index - 1]!) }] : [];
  });
  return { total: sum(payments.map(({ money }) => money)), payments: payments.reverse() };
}
