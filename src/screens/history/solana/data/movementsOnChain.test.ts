/*
 * Executes real system and token instructions on a local chain and checks what the wallet's
 * history makes of them. Each case is built unsigned, signed by the payers it needs, executed,
 * turned into a history record and parsed by the same schema as above, before movementsOf and the
 * title and send-again functions read it. One chain serves all the cases, and beforeEach puts the
 * token accounts in place and funds them ahead of each.
 */
import { type Address, createNoopSigner, type Instruction } from '@solana/kit';
import { getCreateAccountInstruction } from '@solana-program/system';
import {
  AuthorityType,
  getCloseAccountInstruction,
  getInitializeAccount3Instruction,
  getSetAuthorityInstruction,
  getTransferInstruction,
  TOKEN_PROGRAM_ADDRESS,
} from '@solana-program/token';
import { beforeEach, expect, test } from 'vitest';
import { movementsOf } from '@/sync/history/solanaMovements';
import { solanaTransactionSchema } from '@/sync/history/transactionRecords';
import { historyRecord } from '../../../../../localnet/solana/indexed';
import {
  minting,
  mintTo,
  type Payer,
  payerNamed,
  signedBy,
  solTransfer,
  treasury,
  unsignedTransaction,
} from '../../../../../localnet/solana/payers';
import { SolanaChain } from '../../../../../localnet/solana/SolanaChain';
import { mints, placeTokenAccount, tokenAccountOf } from '../../../../../localnet/solana/tokens';
import { solanaPreviewToTransferParams, titleOfMovement } from './movements';

const SOL = 1_000_000_000n;
const { usdc } = mints;
/**
 * The till and the passing account are payers with keys of their own, used here as token accounts.
 * Their addresses are therefore not the ones derived from an owner and a mint.
 */
const people = ['me', 'shop', 'till', 'passing'].map(payerNamed) as [Payer, Payer, Payer, Payer];
const [me, shop, till, passing] = people.map(({ address }) => address) as [Address, Address, Address, Address];
const purse = tokenAccountOf(me, usdc);
/**
 * Belongs to the address of the purse, which is itself a token account. A payment to it has to
 * name this account, not its owner, as the one to pay again.
 */
const purseOfPurse = tokenAccountOf(purse, usdc);

/**
 * The clock stands still, so records don't depend on when the tests run.
 */
const chain = new SolanaChain('mainnet', () => 1_800_000_000);
// The accounts have to be in place before the mint instructions in the last step can credit them,
// each with 125,000,000 units.
beforeEach(() => {
  placeTokenAccount(chain.machine, purse, usdc, me);
  placeTokenAccount(chain.machine, purseOfPurse, usdc, purse);
  placeTokenAccount(chain.machine, till, usdc, shop);
  const tokens = [purse, till].map((account) => mintTo(account, usdc, 125_000_000n));
  chain.act(treasury, solTransfer(treasury.address, me, SOL), ...minting(shop, usdc, 1n), ...tokens);
});

/**
 * The signer given here only marks who must sign; the signature itself is added once the whole
 * transaction is built. Payments out of the till need `shop` as owner, since the default is `me`.
 */
const pay = (source: Address, destination: Address, owner = me, amount = 5_000_000n) =>
  getTransferInstruction({ source, destination, authority: createNoopSigner(owner), amount });
/**
 * Once this has run, the purse belongs to the shop. Cases put it last, because the payments before
 * it still need `me` as the owner.
 */
const giveAway = getSetAuthorityInstruction({
  owned: purse,
  owner: createNoopSigner(me),
  authorityType: AuthorityType.AccountOwner,
  newAuthority: shop,
});
/**
 * The token program refuses to close an account that still holds tokens. That is why the case that
 * closes the till first pays out all of its 125,000,000 units, and why the passing account hands
 * on what it was paid.
 */
const close = (account: Address, owner: Address) =>
  getCloseAccountInstruction({ account, destination: owner, owner: createNoopSigner(owner) });
/** As sites do that need an account for one transaction. */
const open = [
  getCreateAccountInstruction({
    payer: createNoopSigner(me),
    newAccount: createNoopSigner(passing),
    lamports: SOL / 2n,
    space: 165,
    programAddress: TOKEN_PROGRAM_ADDRESS,
  }),
  getInitializeAccount3Instruction({ account: passing, mint: usdc, owner: me }),
];

// Rows are expected in order. An entry without a third address must offer no repeat, as with an
// account that is closed again in the same transaction and so can't be paid later.
test.each<[string, Instruction[], [title: string, party: Address, paidAgain?: Address][]]>([
  ['nothing, once an account has paid itself and was then given away', [pay(purse, purse), giveAway], []],
  [
    'nothing that only passed through such an account',
    [pay(till, purse, shop), pay(purse, tokenAccountOf(shop, usdc)), giveAway],
    [],
  ],
  ['the token account that was paid, where its owner has another', [pay(purse, till)], [['Sent', till, till]]],
  ['one that belongs to a token account', [pay(purse, purseOfPurse)], [['Sent', purseOfPurse, purseOfPurse]]],
  [
    'the same where its owner has kept no more than before',
    [pay(till, purse, shop), pay(purse, purseOfPurse)],
    [
      ['Received', shop],
      ['Sent', purseOfPurse, purseOfPurse],
    ],
  ],
  [
    'nobody to pay again for SOL in an account that lives for one transaction',
    [...open, close(passing, me)],
    [['Sent', passing]],
  ],
  [
    'nobody to pay again for tokens that such an account has passed on',
    [...open, pay(purse, passing), pay(passing, till), close(passing, me)],
    [
      ['Sent', passing],
      ['Sent', passing],
    ],
  ],
  [
    'the closed account that has paid, and not whoever paid the fee beside a mint',
    [pay(till, purse, shop, 125_000_000n), close(till, shop), mintTo(tokenAccountOf(shop, usdc), usdc, 1n)],
    [
      ['Token mint', till],
      ['Sent', shop, shop],
    ],
  ],
  ['whom to pay again after a payment that has failed', [solTransfer(me, shop, 9n * SOL)], [['Failed', shop, shop]]],
  [
    'nobody after a failed one into an account for one transaction',
    [...open, pay(purse, till, me, SOL)],
    [
      ['Failed', passing],
      ['Failed', till, till],
    ],
  ],
])('the history names %s', (_, steps, rows) => {
  chain.passSlots();
  const bill = unsignedTransaction(me, chain.blockhash, steps);
  // The unsigned transaction has a slot for each address that must sign, so every case is signed
  // by just those of the known payers that it involves.
  const signers = [treasury, ...people].filter(({ address }) => address in bill.signatures);
  const landed = chain.execute(signers.reduce((bill, one) => signedBy(one, bill), bill));
  // A transaction that fails in execution has to give a record as well, since the last two cases
  // expect "Failed" rows from it.
  const record = solanaTransactionSchema.parse(historyRecord(landed!));
  const shown = movementsOf(record, me).map((movement) => {
    const again = solanaPreviewToTransferParams(movement, {});
    // The till and the purse's own purse are token accounts that are paid directly, so the flag
    // must be true for them. For the shop it must be false, as there the target is the owner's
    // address.
    if (again) expect(again.isTokenAccount).toBe([till, purseOfPurse].some((account) => account === again.target));
    return [titleOfMovement(movement, record), movement.address, ...(again ? [again.target] : [])];
  });
  expect(shown).toEqual(rows);
});
