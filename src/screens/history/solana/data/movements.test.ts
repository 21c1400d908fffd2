/*
 * Checks which movements a wallet's history shows for made-up transaction records, and what each
 * one offers for sending again. Small builders give partial records, which madeUpSolanaTransaction
 * completes and movementsOf reads from the side of `me`, as native, token or joint history.
 * Further cases cover the rent of token accounts, exact token amounts, and the memo and payment
 * reference that the record's schema keeps. The builders return plain objects that are spread over
 * one another, so where two set the same field the later one wins.
 */
import { base58 } from '@scure/base';
import { expect, test } from 'vitest';
import { MEMO_PROGRAM } from '@/solana/memo';
import { associatedTokenAddress, SYSTEM_PROGRAM, TOKEN_2022_PROGRAM } from '@/solana/tokenAccounts';
import { commentOf, movementsOf, referencesOf } from '@/sync/history/solanaMovements';
import { type SolanaTransaction, solanaTransactionSchema } from '@/sync/history/transactionRecords';
import { SOLANA_USDC_MINT_MAINNET, WRAPPED_SOL } from '@/sync/jettons/solanaTokens';
import { madeUpSolanaAddress, madeUpSolanaTransaction } from '@/testing/madeUpHistory';
import { utf8 } from '@/ton/bytes';
import { solanaPreviewToTransferParams, titleOfMovement } from './movements';

const [me, friend, stranger, mint] = [1, 2, 3, 4].map(madeUpSolanaAddress) as [string, string, string, string];
/**
 * Derived from `mint` even where a builder names another mint in its transfer, so in those cases
 * the account is just a distinct address that goes with the owner.
 */
const accountOf = (owner: string) => associatedTokenAddress(owner, mint);

/**
 * 1,500,000,000 lamports are 1.5 SOL. The token builder's default of 1.5 comes out as the same
 * whole number, as token amounts here are scaled by nine decimals, so one expected amount serves
 * both kinds below.
 */
const sol = (fromUserAccount: string, toUserAccount: string) => ({
  nativeTransfers: [{ fromUserAccount, toUserAccount, amount: 1_500_000_000 }],
});
/**
 * The balance change is what ties the receiving token account to its owner. The case of an unknown
 * owner empties accountData, and the row then names the token account instead of the person.
 */
const token = (fromUserAccount: string, to: string, tokenAmount = 1.5, named = mint) => ({
  tokenTransfers: [
    {
      fromUserAccount,
      fromTokenAccount: fromUserAccount && accountOf(fromUserAccount),
      toTokenAccount: accountOf(to),
      mint: named,
      tokenAmount,
    },
  ],
  accountData: [{ tokenBalanceChanges: [{ userAccount: to, tokenAccount: accountOf(to) }] }],
});
/**
 * The token program is part of what an associated address is derived from, so the same owner and
 * mint have another account here. Replacing it in the JSON text changes the transfer and the
 * balance change together; if only one were changed, the owner could no longer be found.
 */
const ofNewerProgram = (): Partial<SolanaTransaction> => {
  const account = associatedTokenAddress(friend, mint, TOKEN_2022_PROGRAM);
  return JSON.parse(JSON.stringify(token(me, friend)).replaceAll(accountOf(friend), account));
};
/** Tokens that went, and the SOL that went to the account in which they have arrived. */
const tokenWithRent = (amount: number, named = mint) => ({
  ...token(me, friend, 1.5, named),
  nativeTransfers: [{ fromUserAccount: me, toUserAccount: accountOf(friend), amount }],
});
/** The owner of the account is the wallet by now, and a stranger has paid the fee. */
const paidFrom = (fromTokenAccount: string): Partial<SolanaTransaction> => {
  // Only the source account and the fee payer change. From the wallet's own associated account the
  // transfer counts as sent, though a stranger paid the fee; from the stranger's account it gives
  // no row.
  const { tokenTransfers, ...rest } = token(me, friend);
  return { ...rest, feePayer: stranger, tokenTransfers: [{ ...tokenTransfers[0]!, fromTokenAccount }] };
};
/** A stranger can have tokens pass through an account, and then make it over to the wallet with next to nothing. */
const passedThrough = (): Partial<SolanaTransaction> => {
  // The transfer runs from stranger to stranger, yet the balance change names the wallet as the
  // account's owner. The 5000 USDC must not show up as received.
  const { tokenTransfers, accountData } = token(stranger, stranger, 5000, SOLANA_USDC_MINT_MAINNET);
  const changes = accountData.flatMap(({ tokenBalanceChanges }) => tokenBalanceChanges);
  const madeOver = [{ tokenBalanceChanges: changes.map((change) => ({ ...change, userAccount: me })) }];
  return { tokenTransfers, accountData: madeOver, feePayer: stranger };
};
/**
 * The title "Token mint" needs this type as well as a movement with a mint. The fee payer is then
 * the party that the row names.
 */
const minting = (feePayer: string) => ({ type: 'TOKEN_MINT', feePayer });
/**
 * Has to be spread after the token builder, as its empty accountData must replace the balance
 * changes there. A failed transaction has none to report.
 */
const failed = { transactionError: 'InstructionError', accountData: [] };

// Each case expects one row or, with null, none. The third entry is the address to pay again, and
// a row without it must offer no repeat.
test.each<[string, Partial<SolanaTransaction>, [title: string, party: string, paidAgain?: string] | null]>([
  ['SOL that came', sol(friend, me), ['Received', friend]],
  ['SOL to oneself', sol(me, me), ['Sent', me, me]],
  ['SOL among others', sol(friend, stranger), null],
  ['tokens that went', token(me, friend), ['Sent', friend, friend]],
  ['tokens among others', token(friend, stranger), null],
  [
    'tokens to an unknown owner',
    { ...token(me, friend), accountData: [] },
    ['Sent', accountOf(friend), accountOf(friend)],
  ],
  ['tokens of the newer program that went', ofNewerProgram(), ['Sent', friend, friend]],
  ['tokens that failed to come', { ...token(friend, me), ...failed }, ['Failed', friend]],
  ['a payment of the owner that somebody else had fail', { ...sol(me, friend), ...failed, feePayer: friend }, null],
  ['tokens that went at the cost of somebody else', paidFrom(accountOf(me)), ['Sent', friend, friend]],
  ['tokens from an account that the owner was given', paidFrom(accountOf(stranger)), null],
  ['tokens to an account that the owner was given', passedThrough(), null],
  ['a mint to the owner', { ...token('', me), ...minting(friend) }, ['Token mint', friend]],
  ['one that the wallet paid for', { ...token('', me), ...minting(me) }, ['Token mint', me]],
  ['a mint among others', { ...token('', stranger), ...minting(friend) }, null],
])('%s', (_, facts, expected) => {
  const transaction = madeUpSolanaTransaction(facts);
  const rows = movementsOf(transaction, me, facts.nativeTransfers ? 'native' : 'token').map((movement) => {
    // No comment or reference is passed, so the result depends on the movement alone. For SOL the
    // expected token is undefined, as those facts have no token transfers.
    const again = solanaPreviewToTransferParams(movement, {});
    if (again) expect(again).toMatchObject({ amount: '1500000000', token: facts.tokenTransfers && mint });
    return [titleOfMovement(movement, transaction), movement.address, ...(again ? [again.target] : [])];
  });
  expect(rows).toEqual(expected ? [expected] : []);
});

// SOL sent to the account in which the tokens arrive is left out as rent when it is small:
// 2,039,280 lamports vanish, 2,100,001 stay. With wrapped SOL as the mint even 1,500,000 stay,
// because there the SOL is the payment itself.
test.each([
  ['is no movement', 2_039_280, mint, 0],
  ['is one above any rent', 2_100_001, mint, 1],
  ['is one where it is itself what arrives', 1_500_000, 'So11111111111111111111111111111111111111112', 1],
])('SOL for the account of tokens that went %s', (_, amount, named, count) => {
  expect(movementsOf(madeUpSolanaTransaction(tokenWithRent(amount, named)), me, 'native')).toHaveLength(count);
});

// Either part of 2,000,000 lamports would pass for rent if judged alone, but together they make
// 4,000,000. Both must be shown, or a larger sum could be hidden by splitting it.
test('SOL that a site takes that way in small parts stays in sight', () => {
  const { nativeTransfers = [], ...tokens } = tokenWithRent(2_000_000);
  const parts = { ...tokens, nativeTransfers: [...nativeTransfers, ...nativeTransfers] };
  expect(movementsOf(madeUpSolanaTransaction(parts), me, 'native')).toHaveLength(2);
});

// Each number breaks a simple conversion. 0.1 + 0.2 is 0.30000000000000004 as a double, 1e-7 turns
// into text with an exponent, and the last one times 10^9 is about 1.2 * 10^17, beyond the 2^53 up
// to which doubles hold every whole number.
test.each([
  [0.1 + 0.2, 300_000_000n],
  [1e-7, 100n],
  [123_456_789.123456, 123_456_789_123_456_000n],
])("a token's amount of %d loses no digit and gains none", (tokenAmount, amount) => {
  expect(movementsOf(madeUpSolanaTransaction(token(me, friend, tokenAmount)), me, 'token')[0]!.amount).toBe(amount);
});

test("of a transaction's instructions the memo is kept, which speaks for whoever paid, and the bill that was paid", () => {
  const data = base58.encode(utf8.encode('8412073'));
  const memo = { programId: MEMO_PROGRAM, data };
  const toFriend = {
    programId: SYSTEM_PROGRAM,
    data: base58.encode(Uint8Array.of(2, 0, 0, 0)),
    accounts: [me, friend],
  };
  // Differs from the plain transfer by the receiver and by a third account, which is the payment's
  // reference.
  const bill = { ...toFriend, accounts: [me, stranger, mint] };
  // Of these five the schema keeps two. The memo's data under another program, the null and the
  // transfer without a reference are dropped, and the memo that is kept loses its empty account
  // list.
  const instructions = [{ ...memo, programId: mint }, { ...memo, accounts: [] }, null, toFriend, bill];
  const kept = solanaTransactionSchema.parse({ ...madeUpSolanaTransaction(), instructions });
  expect(kept.instructions).toEqual([memo, bill]);
  expect([me, friend].map((owner) => commentOf(kept, owner))).toEqual(['8412073', '']);
  // Both payments carry the same kept instructions. Only the one to the stranger matches the
  // bill's receiver and gets its reference; the one to the friend must not borrow it.
  const [toShop, another] = [sol(me, stranger), sol(me, friend)].map((facts) => {
    const paid = { ...kept, ...facts };
    return referencesOf(movementsOf(paid, me)[0]!, paid);
  });
  expect([toShop, another]).toEqual([[mint], []]);
});

const usdc = (from: string, to: string) => token(from, to, 9, SOLANA_USDC_MINT_MAINNET);
/** 1.5 SOL go to the wallet's account for wrapped SOL, and these amounts from there. */
const wrapped = (...amounts: number[]): Partial<SolanaTransaction> => ({
  ...sol(me, accountOf(me)),
  tokenTransfers: amounts
    .flatMap((amount) => token(me, friend, amount, WRAPPED_SOL).tokenTransfers)
    .map((one) => ({ ...one, fromTokenAccount: accountOf(me) })),
});

// The order of the names counts too. In the wrapped cases 1.5 SOL go into the account: 1.5 going
// out again is the same money and shows once, while 1 and 1 make 2, more than went in, so all
// three movements show.
test.each<[string, Partial<SolanaTransaction>, string[]]>([
  ['SOL and USDC that went together', { ...sol(me, friend), ...usdc(me, friend) }, ['SOL', 'USDC']],
  ["SOL beside others' USDC", { ...sol(me, friend), ...usdc(friend, stranger) }, ['SOL']],
  ['other tokens that went', { ...sol(me, friend), ...token(me, friend) }, ['SOL', 'token']],
  ["tokens that went, but not their account's rent", tokenWithRent(2_039_280), ['token']],
  ['SOL once that is wrapped on its way', wrapped(1.5), ['SOL']],
  ['wrapped SOL that was there before', wrapped(1, 1), ['SOL', 'wrapped', 'wrapped']],
  ['nothing of an airdrop', token(stranger, me), []],
  [
    'nothing of one that comes with USDC',
    {
      ...usdc(friend, me),
      tokenTransfers: [usdc(friend, me), token(friend, me)].flatMap(({ tokenTransfers }) => tokenTransfers),
    },
    ['USDC'],
  ],
])('the history of both chains shows %s', (_, facts, expected) => {
  // A movement without a mint finds no name and falls back to "SOL". So would an unlisted mint,
  // which is why a new case with another token has to add it here.
  const names = new Map([[mint, 'token']]).set(SOLANA_USDC_MINT_MAINNET, 'USDC').set(WRAPPED_SOL, 'wrapped');
  const shown = movementsOf(madeUpSolanaTransaction(facts), me, 'joint');
  expect(shown.map((movement) => names.get(movement.mint ?? '') ?? 'SOL')).toEqual(expected);
});
