/*
 * Runs the checks of the three staking forms on wallets and pools made up here. Each group has one
 * valid base form, and a case overrides some of its fields, enters a text and names the outcome. A
 * verdict becomes a single string, so alerts, errors and messages fit in the same column. Message
 * bodies are read back from their cells, which ties the cases to what is really encoded and not
 * just to the verdict's kind.
 */
import { describe, expect, test } from 'vitest';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import { fromNano, toNano } from '@/ton/coins';
import { readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { parseMessageBody } from '@/ton/messageBody';
import * as liquid from '../../liquid/data/checkForm';
import * as nominator from '../../nominator/data/checkForm';
import * as usde from '../../usde/data/checkForm';
import type { Verdict } from './verdict';

/**
 * The byte is repeated through the whole hash, so different bytes give addresses that can't be
 * mixed up.
 */
const addressOf = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
const owner = addressOf(1);
const termsOf = (minStake: string, depositFee: string, withdrawFee: string, receiptPrice: string) => ({
  minStake: toNano(minStake),
  depositFee: toNano(depositFee),
  withdrawFee: toNano(withdrawFee),
  receiptPrice: toNano(receiptPrice),
});

/** An error's text, an alert's behind "!", or a message as its value and what it asks. */
function told(verdict: Verdict, readBody: (body: Cell, comment?: string) => string): string {
  // The "!" keeps an alert apart from a field error with the same words.
  if ('alert' in verdict) return `!${verdict.alert}`;
  if ('error' in verdict) return verdict.error;
  const { value, body, comment } = verdict.message;
  return `${fromNano(value)}: ${readBody(body, comment)}`;
}

/**
 * Carries the alert's mark. The USDe case that expects the same words as a plain error slices it
 * off.
 */
const zero = "!Unfortunately you can't send zero coins";
const notStaked = "Unfortunately, you don't have enough coins staked";
const noFunds = "You don't have enough funds on your balance";
/**
 * A matcher, not a string, so the cases that use it have to compare with `toEqual`; `toBe` would
 * fail on it.
 */
const noFee = (fee: string) => expect.stringContaining(`the ${fee} REZA fee must be on the main balance`);
const isLedger = true;
/**
 * Undefined and 0n both pass through as they are, so a maximum of 0n can't be taken for none at
 * all.
 */
const shown = (amount: bigint | undefined) => amount && fromNano(amount);

describe('a nominator pool', () => {
  // 10 of the balance have been asked for before, and would cost another fee for nothing.
  const member = {
    balance: toNano('60'),
    pendingDeposit: toNano('7'),
    pendingWithdraw: toNano('10'),
    withdraw: toNano('3'),
  };
  // With these terms a deposit needs 20 + 0.2 + 0.05 = 20.25, and a withdrawal carries 0.3 + 0.05
  // = 0.35.
  const form: nominator.NominatorForm = {
    action: 'top_up',
    target: addressOf(2).toString(),
    isLedger: false,
    isTestnet: false,
    balance: toNano('100'),
    terms: termsOf('20', '0.2', '0.3', '0.05'),
    member,
  };
  const withdraw = { action: 'withdraw' } as const;
  const ready = { action: 'withdraw_ready' } as const;
  const read = (body: Cell) => {
    const parsed = parseMessageBody(body);
    // Other kinds show their type alone, since a deposit's amount is already seen in the message's
    // value.
    return parsed?.type === 'withdraw' ? `withdraw ${fromNano(parsed.data.stake)}` : `${parsed?.type}`;
  };

  // Asking for the whole 60 is encoded as 0, while a billionth less is sent as it stands. A
  // balance that equals the 0.35 fee is refused, so it has to be above it. On a Ledger, or with an
  // unread balance, the amount isn't held against the funds. A missing member is reported before
  // an empty amount.
  test.each<[Partial<nominator.NominatorForm>, string, unknown]>([
    [{ target: 'nowhere' }, '30', '!Invalid address'],
    [{}, '1.2.3', '!Invalid amount'],
    [{}, '20.249999999', 'Minimum amount is 20.25 REZA'],
    [{}, '20,25', '20.25: veskar-staking::deposit'],
    [{}, '100', noFunds],
    [{ isLedger }, '1 000', '1000: veskar-staking::deposit'],
    [{ balance: undefined }, '100', '100: veskar-staking::deposit'],
    [{ terms: null }, '49', 'Minimum amount is 50 REZA'],
    [{ terms: null, isTestnet: true }, '10', 'Minimum amount is 10.2 REZA'],
    [withdraw, '59.999999999', '0.35: withdraw 59.999999999'],
    [withdraw, '60', '0.35: withdraw 0'],
    [withdraw, '60.000000001', notStaked],
    [withdraw, '', zero],
    [{ ...withdraw, isLedger }, '0', zero],
    [{ ...withdraw, member: null }, '', notStaked],
    [{ ...withdraw, member: undefined }, '1', notStaked],
    [{ ...withdraw, terms: null }, '1', '0.2: withdraw 1'],
    [{ ...withdraw, balance: toNano('0.35') }, '1', noFee('0.35')],
    [{ ...withdraw, balance: 0n, isLedger }, '1', '0.35: withdraw 1'],
    [ready, '3', '0.35: withdraw 3'],
    [ready, '3.000000001', notStaked],
    [{ ...ready, isLedger }, '', zero],
    [{ ...ready, member: undefined }, '3', notStaked],
  ])('case %#', (changes, text, outcome) => {
    // An override that is undefined still replaces the base value, which is how the unread states
    // are made.
    expect(told(nominator.checkNominatorForm({ ...form, ...changes }, text), read)).toEqual(outcome);
  });

  test('Max leaves the fees of a whole withdrawal in the wallet', () => {
    // 100 less twice the 0.35 is 99.3, and without terms less twice 0.2 is 99.6. A balance of 0.7
    // leaves nothing, which gives undefined and not 0.
    const cases = [{}, { terms: null }, { balance: toNano('0.7') }, withdraw, ready];
    const most = cases.map((changes) => shown(nominator.maxFor({ ...form, ...changes })));
    expect(most).toEqual(['99.3', '99.6', undefined, '60', '3']);
  });
});

describe('the liquid pool', () => {
  // Here the least deposit is 2 + 0.15 + 0.1 = 2.25, and a withdrawal carries 0.2 + 0.1 = 0.3.
  const form: liquid.LiquidForm = {
    action: 'top_up',
    owner,
    isLedger: false,
    isTestnet: false,
    balance: toNano('100'),
    shares: toNano('8'),
    terms: termsOf('2', '0.15', '0.2', '0.1'),
  };
  const withdraw = { action: 'withdraw' } as const;

  // A deposit's value is its amount plus 0.25, and 99.75 is refused because that comes to the
  // whole balance of 100. A withdrawal goes by the shares, so 0 in the coin field doesn't stop it.
  // On a Ledger all 8 shares go as a comment, but a billionth less needs a body.
  test.each<[Partial<liquid.LiquidForm>, string, string, unknown]>([
    [{}, '.', '1', '!Invalid amount'],
    [{}, '2.249999999', '1.8', 'Minimum amount is 2.25 REZA'],
    [{}, '2.25', '1.8', '2.5: 7bcd1fef 2.25'],
    [{}, '99.75', '79.8', noFunds],
    [{ terms: undefined }, '1.1', '0', 'Minimum amount is 1.2 REZA'],
    [{ terms: undefined }, '3', '0', zero],
    [{ isLedger, balance: 0n }, '4', '3.2', '4.25: "Deposit"'],
    [withdraw, '5', '4', '0.3: da803efd 4'],
    [withdraw, '10', '8', '0.3: da803efd 8'],
    [withdraw, '11', '8.000000001', notStaked],
    [{ ...withdraw, shares: undefined }, '5', '4', notStaked],
    [{ ...withdraw, terms: undefined }, '0', '4', '0.2: da803efd 4'],
    [{ ...withdraw, balance: toNano('0.3') }, '5', '4', noFee('0.3')],
    [{ ...withdraw, isLedger }, '10', '8', '0.3: "Withdraw"'],
    [{ ...withdraw, isLedger }, '10', '7.999999999', '0.3: da803efd 7.999999999'],
    [{ ...withdraw, isLedger }, '1', '', zero],
  ])('case %#', (changes, ton, daRod, outcome) => {
    const read = (body: Cell, comment?: string) => {
      if (changes.isLedger && comment) return `"${comment}"`;
      // The reads must keep this order: 32 bits of operation, 64 bits skipped, the amount, then
      // the address, which has to be the owner's.
      const fields = body.beginParse();
      const text = `${fields.loadUint(32).toString(16)} ${fromNano(fields.skip(64).loadCoins())}`;
      expect(fields.loadAddress()).toEqual(owner);
      return text;
    };
    expect(told(liquid.checkLiquidForm({ ...form, ...changes }, { ton, daRod }), read)).toEqual(outcome);
  });

  test('the first field is held against what there is, and Max leaves the fees until the REZA are back', () => {
    const cases = [{}, withdraw, { balance: undefined }, { terms: undefined }].map((one) => ({ ...form, ...one }));
    const errors = cases.map((one) => liquid.fieldErrorOf(one, { ton: '101', daRod: '9' }));
    expect(errors).toEqual(['Not enough REZA', 'Not enough daROD', undefined, 'Not enough REZA']);
    // 99.15 is 100 less 0.25 for the deposit and twice 0.3 for getting it back. Shares pay no fee,
    // so their maximum is the full 8.
    expect(cases.map((one) => shown(liquid.maxFor(one)))).toEqual(['99.15', '8', undefined, '99.4']);
  });
});

describe('USDe', () => {
  const [wallet, vault, tsMinter, minter] = [addressOf(3), addressOf(4), addressOf(5), addressOf(6)];
  // With six decimals this balance is 500 whole units, the limit that the cases probe.
  const source = { balance: '500000000', walletAddress: { address: wallet.toRawString() }, jetton: { decimals: 6 } };
  const form: usde.USDeForm = {
    action: 'deposit',
    owner,
    isTestnet: false,
    ethena: { vault, tsMinter, minter },
    source: source as JettonFull,
  };
  const unstake = { action: 'unstake' } as const;
  const read = (body: Cell) => {
    const { amount, destination, responseDestination } = readJettonTransfer(body)!;
    expect(responseDestination).toEqual(owner);
    // A destination that is neither of the two prints "false", which matches no expected text.
    return `${amount} to ${destination.equals(vault) ? 'vault' : destination.equals(tsMinter) && 'minter'}`;
  };

  test.each<[Partial<usde.USDeForm>, string, string]>([
    [{}, '110', '0.2: 110000000 to vault'],
    [{}, '500', '0.2: 500000000 to vault'],
    [unstake, '0,000001', '0.2: 1 to minter'],
    [{}, '', zero],
    [{}, '0', zero.slice(1)],
    [{}, '500.000001', 'Not enough USDe'],
    [{ ...unstake, source: null }, '1', 'Not enough tsUSDe'],
    [{}, '1.0000001', '!Invalid amount'],
    [{ source: undefined }, '1', '!Invalid address'],
  ])('case %#', (changes, text, outcome) => {
    const one = { ...form, ...changes };
    // The field's own error comes first, and the whole form is checked when there is none.
    expect(usde.fieldErrorOf(one, text) ?? told(usde.checkUSDeForm(one, text), read)).toBe(outcome);
  });

  test("goes to the owner's jetton wallet in a form that bounces; shares are worth their USDe", () => {
    expect(usde.checkUSDeForm(form, '1')).toMatchObject({
      message: { target: wallet.toString(), tokenMaster: minter },
    });
    expect(usde.checkUSDeForm({ ...form, ...unstake }, '1')).toMatchObject({ message: { tokenMaster: tsMinter } });
    // A deposit is in USDe already and ignores the rate, while 50 shares at 1.1 are worth 55. The
    // worth comes in billionths, though the token has six decimals.
    expect([form, { ...form, ...unstake }].map((one) => shown(usde.dollarsOf(one, '50', 1.1)))).toEqual(['50', '55']);
  });
});
