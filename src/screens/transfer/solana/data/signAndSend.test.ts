/*
 * Drives the Solana payment code from order or request down to the landed bytes, against a chain
 * and two endpoints, "provider" and "public", that the rig runs. An order passes through building,
 * signing and sending in one call. A request is compiled here, turned into bytes, read back by
 * paramsToTransfer and only then signed and sent. The tests judge by what the chain holds, by the
 * list of calls to the endpoints and by the wallet's records. One rig serves them in turn, so
 * faults, mocks and logs are cleared after each test, and the tests make their own persons.
 */
import { base58 } from '@scure/base';
import {
  AccountRole,
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  compressTransactionMessageUsingAddressLookupTables,
  createNoopSigner,
  createTransactionMessage,
  getTransactionEncoder,
  type Instruction,
  pipe,
  type SignatureBytes,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
  type Transaction,
} from '@solana/kit';
import {
  getAssignInstruction,
  getCreateAccountAllowPrefundInstruction,
  getCreateAccountInstruction,
} from '@solana-program/system';
import {
  AccountState,
  AuthorityType,
  getCloseAccountInstruction,
  getSetAuthorityInstruction,
  TOKEN_PROGRAM_ADDRESS,
} from '@solana-program/token';
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import type { SolanaTransferParams } from '@/navigation/params/solana';
import { loadKit } from '@/solana/loadKit';
import type { SolanaRpc } from '@/solana/rpc';
import {
  ASSOCIATED_TOKEN_PROGRAM,
  associatedTokenAddress,
  rentOfMissing,
  TOKEN_2022_PROGRAM,
} from '@/solana/tokenAccounts';
import { openSolanaRig, orderOf, PROVIDER, SOL, type SolanaRig, usdc } from '@/testing/solanaRig';
import { concatBytes, toBase64, utf8 } from '@/ton/bytes';
import {
  minting,
  type Payer,
  payerNamed,
  signedBy,
  solTransfer,
  tokenTransfer,
  treasury,
} from '../../../../../localnet/solana/payers';
import { mints, placeMint, readTokenAccount, tokenAccountOf } from '../../../../../localnet/solana/tokens';
import { feeOf, readTransaction } from '../../../../../localnet/solana/wire';
import { buildSolanaTransaction } from './buildSolanaTransaction';
import { newAccountsPaidBy } from './newAccountsPaidBy';
import { type InstructionsTransfer, paramsToTransfer } from './paramsToTransfer';
import { type ShownOrder, signAndSendSolanaOrder, signAndSendSolanaTransaction } from './signAndSend';
import { simulateSolanaTransferOrder } from './simulateSolanaTransferOrder';
import { solanaErrorText } from './solanaErrors';
import { latestBlockhash } from './withFallback';

/**
 * Shared by the tests, and the chain in it lives on between them. Balances are therefore asserted
 * for persons made in the same test, whose second amount is in the smallest units of USDC.
 */
let rig: SolanaRig;
beforeAll(async () => {
  rig = await openSolanaRig();
});
// Without this a mocked getter, a held endpoint or an old error log would reach into the next
// test. Counts such as "one send" and "two logged errors" rest on it.
afterEach(async () => {
  vi.restoreAllMocks();
  clearAllErrorLogs();
  await rig.calm();
});
afterAll(() => rig.close());

/** Where a token account says whether it is frozen. */
const FREEZE_BYTE = 108;
const MEMO = 'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr' as Address;
const wireOf = (transaction: Transaction) => new Uint8Array(getTransactionEncoder().encode(transaction));
/**
 * Throws if the signature hasn't landed, so a comparison with it also proves that the transaction
 * is on the chain.
 */
const landedAs = (signature: string) => wireOf(rig.chain.landed.get(signature)!.transaction);
/**
 * Counts what is handed to either endpoint, in order. An empty list means that no signed bytes
 * have left the wallet.
 */
const sends = () => rig.calls.filter((call) => call.endsWith('sendTransaction'));
/**
 * Rejects when the order is refused before anything is out. What a node refuses afterwards comes
 * back as an outcome with the status "failed", so the tests look for the two in different ways.
 */
const pay = (from: Payer, order: ShownOrder) => rig.run(signAndSendSolanaOrder(order, rig.signer(from)));

describe('an order', () => {
  test("is built and signed without WebCrypto, which phones lack: references, memo, and the recipient's account", async () => {
    const [me, you] = [rig.person(SOL, 9_000_000n), rig.person()];
    const reference = [rig.person().address, rig.person().address];
    // The getter itself is replaced: even a look at whether WebCrypto is there counts as a call,
    // so code that tries it first and then falls back fails as well.
    const subtle = vi
      .spyOn(Object.getPrototypeOf(crypto) as Crypto, 'subtle', 'get')
      .mockReturnValue(undefined as never);
    const { signature } = await pay(me, orderOf(you.address, 5_000_000n, { token: usdc, comment: 'Обед', reference }));
    expect(subtle).not.toHaveBeenCalled();

    expect([rig.usdcOf(me.address), rig.usdcOf(you.address)]).toEqual([4_000_000n, 5_000_000n]);
    const { version, instructions } = (await loadKit()).readTransaction(landedAs(signature));
    // The order matters: the account has to exist before the transfer pays into it, and the memo
    // stands directly before the transfer. With "more" empty, nothing else has been slipped in.
    const [account, memo, transfer, ...more] = instructions;
    expect([version, account?.programId, more]).toEqual(['legacy', ASSOCIATED_TOKEN_PROGRAM, []]);
    expect(memo).toEqual({ programId: MEMO, keys: [], data: utf8.encode('Обед') });
    // The first four keys belong to the transfer: source, mint, destination and owner. References
    // follow them, in the order in which they were given.
    expect(transfer?.keys.slice(4)).toEqual(reference.map((pubkey) => ({ pubkey, isSigner: false, isWritable: true })));
    expect(sends()).toHaveLength(1);
    expect(rig.recordsOf(me)).toMatchObject([
      { id: signature, tx: { token: usdc, target: you.address, tokenAccount: null } },
    ]);
  });

  test('may name a token account, and one whose address somebody has put lamports on', async () => {
    const [me, you, squatted] = [rig.person(SOL, 9n), rig.person(0n, 1n), rig.person()];
    const account = tokenAccountOf(you.address, mints.usdc);
    await pay(me, orderOf(account, 5n, { token: usdc }));
    // The recipient had 1 unit and gets 5. The sum of 6 shows that the named account itself was
    // paid, and not one derived from its address.
    expect([rig.usdcOf(you.address), sends().length]).toEqual([6n, 1]);
    expect(rig.recordsOf(me)).toMatchObject([{ tx: { tokenAccount: account } }]);

    // The address now holds lamports but no token account. Code that only asks whether something
    // exists there would leave out the creation, and the transfer would fail.
    rig.chain.act(treasury, solTransfer(treasury.address, tokenAccountOf(squatted.address, mints.usdc), SOL));
    await pay(me, orderOf(squatted.address, 2n, { token: usdc }));
    expect(rig.usdcOf(squatted.address)).toBe(2n);
  });

  test('that would lose its tokens, or is too large, is refused before anything reaches the chain', async () => {
    const [me, you] = [rig.person(SOL, 9n), rig.person()];
    // Gives this person an account for USDY only. Its address serves below as a token account of
    // the wrong mint, and the person still has none for USDC.
    rig.chain.act(treasury, ...minting(you.address, mints.usdy, 1n));
    const refusal = (target: string, comment = '') =>
      pay(me, orderOf(target, 5n, { token: usdc, comment })).catch(solanaErrorText);
    // A mint is no wallet: tokens or SOL sent to its address have no owner who could sign them out
    // again.
    expect(await refusal(mints.usdc)).toBe('Invalid address');
    expect(await pay(me, orderOf(mints.usdc, SOL / 2n)).catch(solanaErrorText)).toBe('Invalid address');
    const account = tokenAccountOf(you.address, mints.usdy);
    expect(await refusal(account)).toBe('Invalid address');
    // Its owner sees no SOL there, and most wallets can't get it out.
    expect(await pay(me, orderOf(account, SOL / 2n)).catch(solanaErrorText)).toBe('Invalid address');
    // A thief has had the friend sign the account away. It still lies at the friend's address.
    const robbed = rig.person(SOL, 1n);
    const owned = tokenAccountOf(robbed.address, mints.usdc);
    const authorityType = AuthorityType.AccountOwner;
    rig.chain.act(
      robbed,
      getSetAuthorityInstruction({
        owned,
        owner: createNoopSigner(robbed.address),
        authorityType,
        newAuthority: you.address,
      }),
    );
    // The address is still the one derived from the friend's wallet. Only the owner written in the
    // account's data tells that the tokens would go to somebody else.
    expect(await refusal(robbed.address)).toBe('Invalid address');
    // From here on the wallet belongs to a program other than the system program. The friend's key
    // can't move its SOL any more, so SOL must not go there either.
    rig.chain.act(
      robbed,
      getAssignInstruction({ account: createNoopSigner(robbed.address), programAddress: you.address }),
    );
    expect(await pay(me, orderOf(robbed.address, SOL / 2n)).catch(solanaErrorText)).toBe('Invalid address');
    const gone = orderOf(me.address, 1n, { token: usdc });
    // The account at the sender's own address does hold the 1 unit asked for, but under another
    // owner. It has to count as nothing.
    expect(await pay(robbed, gone).catch(solanaErrorText)).toBe('Insufficient token funds');
    // A shop's till that "Send again" has from the history, and that is closed by now.
    const till = orderOf(rig.person().address, 5n, { token: usdc, isTokenAccount: true });
    // Nothing is at this address now. Without the mark isTokenAccount it would pass for a new
    // wallet, and the tokens would go to an account derived from the till's address.
    expect(await pay(me, till).catch(solanaErrorText)).toBe('Invalid address');
    // It has paid the account of this one, which looked like a wallet.
    const nested = orderOf(tokenAccountOf(me.address, mints.usdc), 5n, { token: usdc, isTokenAccount: false });
    // Here the mark says the opposite of what the chain shows. Trusting it would make a token
    // account that is owned by a token account.
    expect(await pay(me, nested).catch(solanaErrorText)).toBe('Invalid address');
    expect(await refusal(MEMO)).toBe('Invalid address');
    expect(await pay(me, orderOf(MEMO, SOL / 2n)).catch(solanaErrorText)).toBe('Invalid address');
    // It fits where the recipient has an account.
    const long = 'я'.repeat(450);
    // The letter takes two bytes in UTF-8, so the memo has 900. A transaction may have 1232, and
    // the creation of the missing USDC account takes the room that is left beside the transfer.
    expect(await refusal(you.address, long)).toBe('Transaction is too large');
    const mint = rig.person().address;
    placeMint(rig.chain.machine, mint, treasury.address, 6, TOKEN_2022_PROGRAM);
    const newer = pay(me, orderOf(you.address, 5n, { token: { ...usdc, mint } })).catch(solanaErrorText);
    expect(await newer).toBe("This wallet can't send this token");
    // Holds for all the refusals above together, which is why no send is allowed anywhere earlier
    // in this test.
    expect(sends()).toEqual([]);
  });

  test('that its sender cannot pay costs nothing, not even the account of a recipient', async () => {
    const { machine } = rig.chain;
    // The rent of a token account, which has 165 bytes, and the least that a wallet without data
    // must keep to stay on the chain.
    const [rent, least] = [165n, 0n].map((bytes) => machine.minimumBalanceForRentExemption(bytes)) as [bigint, bigint];
    const cases = [
      [rig.person(SOL), 'Insufficient token funds'],
      [rig.person(SOL, 4n), 'Insufficient token funds'],
      // Enough for the account, but not for the transfer that follows.
      [rig.person(rent + least, 5n), 'Insufficient SOL funds, need 0.000005 SOL more'],
    ] as const;
    for (const [me, text] of cases) {
      const before = rig.chain.balance(me.address);
      expect(await pay(me, orderOf(rig.person().address, 5n, { token: usdc })).catch(solanaErrorText)).toBe(text);
      // The creation stands before the transfer in the same transaction. If the shortage showed
      // only on the chain, the sender would have paid a fee to learn of it.
      expect(rig.chain.balance(me.address)).toBe(before);
    }

    const frozen = rig.person(SOL, 5n);
    const account = machine.getAccount(tokenAccountOf(frozen.address, mints.usdc));
    if (account.exists) {
      // Byte 108 follows the mint (32), the owner (32), the amount (8) and the optional delegate
      // (4 + 32). The account is written straight into the machine, since no freeze authority is
      // at hand to sign for it.
      const data = Uint8Array.from(account.data, (byte, index) => (index === FREEZE_BYTE ? AccountState.Frozen : byte));
      machine.setAccount({ ...account, data });
    }
    const { outcome } = await pay(frozen, orderOf(rig.person().address, 5n, { token: usdc }));
    expect(outcome.status === 'failed' && solanaErrorText(outcome.error)).toBe('Program error (code: 0x11)');
    // The node refuses it in its trial run, before it gets into a block, so not even the fee is
    // gone.
    expect(rig.chain.balance(frozen.address)).toBe(SOL);

    // The exact limit: rent for the recipient's account, the fee of 5000 lamports, and what the
    // wallet must keep. The third case above has 5000 less and is refused.
    const last = rig.person(rent + least + 5000n, 5n);
    await pay(last, orderOf(rig.person().address, 5n, { token: usdc }));
    expect(rig.chain.balance(last.address)).toBe(least);
  });

  test('arrives to the last unit, or not at all where somebody has lied about the decimals', async () => {
    const [me, you] = [rig.person(SOL), rig.person()];
    const mint = rig.person().address;
    placeMint(rig.chain.machine, mint, treasury.address, 4);
    rig.chain.act(treasury, ...minting(me.address, mint, 10_000_000n));
    const arrived = () => readTokenAccount(rig.chain.machine, tokenAccountOf(you.address, mint))?.amount;
    // One token of the seven decimals that were shown, and a thousand of the chain's.
    const order = (decimals: number) =>
      orderOf(you.address, 10_000_000n, { token: { mint, symbol: 'BONK', decimals } });
    // The raw amount is the same in both orders. The transfer names the decimals too, and the
    // token program refuses it where they differ from the mint's; the creation is undone along
    // with it.
    expect((await pay(me, order(7))).outcome).toMatchObject({ status: 'failed' });
    expect([arrived(), rig.chain.balance(me.address)]).toEqual([undefined, SOL]);
    expect((await pay(me, order(4))).outcome).toEqual({ status: 'sent' });
    expect(arrived()).toBe(10_000_000n);
  });

  test('sees what an earlier one has just taken', async () => {
    const [me, you] = [rig.person(SOL, 10n), rig.person(0n, 1n)];
    const order = orderOf(you.address, 6n, { token: usdc });
    // Leaves 4 of the 10 units, too few for another 6. The second try has to read the balance
    // afresh: one kept from before would let it through to the node.
    await pay(me, order);
    const before = rig.chain.balance(me.address);
    expect(await pay(me, order).catch(solanaErrorText)).toBe('Insufficient token funds');
    expect([rig.usdcOf(me.address), rig.chain.balance(me.address), sends().length]).toEqual([4n, before, 1]);
  });

  test("stops at the provider's refusal, and goes round a provider that is busy", async () => {
    const [me, you] = [rig.person(SOL), rig.person()];
    // Two SOL out of one. sendSigned then asks the public node for a simulation, and its error
    // keeps the bytes from being handed in there. Hence a single send, and no record of a payment
    // that isn't out.
    expect((await pay(me, orderOf(you.address, 2n * SOL))).outcome.status).toBe('failed');
    expect([sends(), rig.recordsOf(me)]).toEqual([['provider sendTransaction'], []]);

    // Starts the list of calls anew, since the steps below are counted from its beginning.
    await rig.calm();
    await rig.control.fault({ path: PROVIDER, status: 429, times: Infinity });
    await pay(me, orderOf(you.address, SOL / 2n));
    // A busy provider is asked five times before the public node gets its turn. Three steps of 5 +
    // 1 calls make the 18 that are compared.
    const round = (method: string) => [...Array(5).fill(`provider ${method}`), `public ${method}`];
    const steps = ['getAccountInfo', 'getLatestBlockhash', 'sendTransaction'];
    expect(rig.calls.slice(0, 18)).toEqual(steps.flatMap(round));
  });

  test('waits once for a provider that keeps silent, and for a minute asks the other node first', async () => {
    // Empties the list of calls first, so the result names just the endpoints of this one
    // question, in the order in which they were asked.
    const asked = async (client: SolanaRpc) => {
      rig.calls = [];
      const { blockhash } = await rig.run(latestBlockhash({ ...rig.nodes, client }));
      expect(blockhash).toBe(rig.chain.blockhash);
      return rig.calls.map((call) => call.split(' ')[0]);
    };
    await rig.control.hold({ path: PROVIDER, times: Infinity });
    // One client serves all three questions: what the first has learned of its silence has to be
    // there for the second.
    const provider = rig.clientAt(PROVIDER, 50);
    expect([await asked(provider), await asked(provider)]).toEqual([['provider', 'public'], ['public']]);
    // The provider answers again from here on, but that alone doesn't put it first. The minute has
    // to pass as well.
    await rig.control.hold({ path: PROVIDER, times: 0 });
    await rig.pass(60);
    expect(await asked(provider)).toEqual(['provider']);
  });

  test('is not paid when its screen closes while it is built', async () => {
    const [me, you] = [rig.person(SOL, 9n), rig.person()];
    const closing = new AbortController();
    // Closes the screen in the middle of the build, when the block hash is asked for. Code that
    // looks at the signal only at the start would go on to sign and send.
    rig.beforeCall = (_path, method) => method === 'getLatestBlockhash' && closing.abort();
    const signer = { ...rig.signer(me), signal: closing.signal };
    await expect(rig.run(signAndSendSolanaOrder(orderOf(you.address, 5n, { token: usdc }), signer))).rejects.toThrow(
      'abort',
    );
    expect(sends()).toEqual([]);
  });

  test('is priced and tried without making anything, and the trial tells two shortfalls', async () => {
    const [me, you] = [rig.person(2n * SOL, 9n), rig.person()];
    const request = (order: ShownOrder) => ({ order, sender: me.address, solanaClients: rig.nodes });
    const trial = (order: ShownOrder) => simulateSolanaTransferOrder(request(order));
    const rentNeeded = rig.chain.machine.minimumBalanceForRentExemption(128n);
    expect(await trial(orderOf(you.address, SOL))).toBeNull();
    // The wallet holds just the amount, so exactly the fee is lacking.
    expect(await trial(orderOf(you.address, 2n * SOL))).toMatchObject({ lamportsNeeded: 5000n });
    expect(await trial(orderOf(you.address, 1000n))).toMatchObject({ rentNeeded });
    // Less than nothing would be sent on top of the amount.
    const value = {
      err: { InstructionError: [0, { Custom: 1 }] },
      logs: ['Transfer: insufficient lamports 9, need 1'],
    };
    const body = { result: { context: { slot: 1 }, value } };
    await rig.control.fault({ path: `${PROVIDER}simulateTransaction`, status: 200, body });
    expect(await trial(orderOf(you.address, SOL))).toBeNull();
    expect(await trial(orderOf(you.address, 5n, { token: usdc }))).toBeNull();
    await buildSolanaTransaction(request(orderOf(you.address, 5n, { token: usdc })));
    expect(sends()).toEqual([]);

    // The sender may keep nothing, but no less than the rent of its account.
    const rent = rig.chain.machine.minimumBalanceForRentExemption(0n);
    // The order leaves 300,000 lamports, and 295,000 after the fee. The wallet must keep the rent
    // of an account without data, so the difference is what the amount has to come down by.
    const lamportsNeeded = rent - 295_000n;
    const most = orderOf(rig.person(SOL).address, 2n * SOL - 300_000n);
    expect(await trial(most)).toMatchObject({ lamportsNeeded });
    await pay(me, { ...most, amount: most.amount - lamportsNeeded });
    // Leaves the sender with the bare rent, and the checks below build on that: it has nothing to
    // spare for another fee.
    expect(rig.chain.balance(me.address)).toBe(rent);
    const friend = rig.person(0n, 1n).address;
    // Whoever sends tokens reads before the PIN code how much SOL that takes.
    const tokensTo = (target: string) => request(orderOf(target, 5n, { token: usdc }));
    // The friend has an account already, so only the fee is lacking, whether the order names the
    // wallet or its token account.
    for (const target of [friend, associatedTokenAddress(friend, mints.usdc)]) {
      await expect(buildSolanaTransaction(tokensTo(target))).rejects.toMatchObject({ lamportsNeeded: 5000n });
    }
    // A wallet with tokens and no SOL needs the fee and, on top, the rent that it must keep
    // itself.
    const withoutSol = { ...tokensTo(friend), sender: rig.person(0n, 5n).address };
    await expect(buildSolanaTransaction(withoutSol)).rejects.toMatchObject({ lamportsNeeded: rent + 5000n });
  });

  test("token accounts lie where the chain's own derivation puts them", () => {
    // The derivation tries one bump after another until the address is no point on the curve. Some
    // owners need several tries, so a single one could hide a mistake in that check.
    for (let index = 0; index < 20; index++) {
      const { address } = payerNamed(`owner ${index}`);
      expect(associatedTokenAddress(address, mints.usdc)).toBe(tokenAccountOf(address, mints.usdc));
    }
  });
});

describe('a request', () => {
  type Kind = Exclude<SolanaTransferParams['type'], 'order'>;
  // Has the form of a block hash, but the chain has never issued it. A request that lands although
  // it came with this one must have been given a new hash.
  const OLD_HASH = base58.encode(new Uint8Array(32).fill(7));

  // Returns a transaction that nobody has signed; its signature slots are empty. With a table,
  // accounts listed there leave the message's own keys, and only their index in the table remains.
  function compiled(
    version: 'legacy' | 0 | 1,
    payer: Payer,
    instructions: Instruction[],
    hash = OLD_HASH,
    table?: Address[],
  ) {
    // The height isn't part of the encoded bytes, so any number does. Only the hash gets to the
    // reader.
    const lifetime = { blockhash: hash as Blockhash, lastValidBlockHeight: 0n };
    const message = pipe(
      createTransactionMessage({ version: version as 0 }),
      (message) => setTransactionMessageFeePayer(payer.address, message),
      (message) => setTransactionMessageLifetimeUsingBlockhash(lifetime, message),
      (message) => appendTransactionMessageInstructions(instructions, message),
    );
    return compileTransaction(
      table ? compressTransactionMessageUsingAddressLookupTables(message, { [MEMO]: table }) : message,
    );
  }
  // A "message" travels without signatures; the other kinds have their signature slots in front.
  const bytesFor = (type: Kind, transaction: Transaction) =>
    type === 'message' ? new Uint8Array(transaction.messageBytes) : wireOf(transaction);
  // Puts the same bytes into both fields, as the type decides which one is read. Null means that
  // the request is refused.
  const read = (type: Kind, bytes: Uint8Array) =>
    paramsToTransfer({
      type,
      message: toBase64(bytes),
      transaction: toBase64(bytes),
      callback() {},
    }) as Promise<InstructionsTransfer | null>;
  const [alice, boris] = [payerNamed('alice'), payerNamed('boris')];
  const gift = solTransfer(alice.address, boris.address, SOL);

  test.each([
    ['message', 'legacy'],
    ['transaction', 'legacy'],
    ['versioned-transaction', 'legacy'],
    ['versioned-transaction', 0],
  ] as const)('a %s (%s) is read whole or not at all', async (type, version) => {
    // Two equal transfers, so that a reader which stops after the first one is noticed.
    const bytes = bytesFor(type, compiled(version, alice, [gift, gift]));
    expect((await read(type, bytes))?.instructions.map(({ name }) => name)).toEqual([
      'systemTransfer',
      'systemTransfer',
    ]);
    // Tries every shorter length, the empty one included. Bytes that are cut off, or followed by
    // one more, must not be shown as something other than what would be signed.
    for (let length = 0; length < bytes.length; length++) expect(await read(type, bytes.slice(0, length))).toBeNull();
    for (const byte of [0, 1]) expect(await read(type, concatBytes(bytes, Uint8Array.of(byte)))).toBeNull();
  });

  test("is refused in another version than its kind's, when too large, and when a card would lack an account", async () => {
    const note = (length: number, accounts: Instruction['accounts'] = []) => ({
      programAddress: MEMO,
      accounts,
      data: new Uint8Array(length),
    });
    const isRead = async (type: Kind, ...parts: Parameters<typeof compiled>) =>
      !!(await read(type, bytesFor(type, compiled(...parts))));
    expect(await isRead('message', 0, alice, [gift])).toBe(false);
    expect(await isRead('transaction', 0, alice, [gift])).toBe(false);
    expect(await isRead('versioned-transaction', 1, alice, [gift])).toBe(false);
    // Beside the data there are 65 bytes for the signature and its count and 105 for the rest of
    // the message. 170 + 1062 is 1232, the limit. A message must leave room for the signature that
    // it doesn't contain yet.
    expect(await isRead('message', 'legacy', alice, [note(1062)])).toBe(true);
    expect(await isRead('message', 'legacy', alice, [note(1063)])).toBe(false);
    // The recipient is only an index into a table here, so a card for this transfer couldn't name
    // him.
    expect(await isRead('versioned-transaction', 0, alice, [gift], OLD_HASH, [boris.address])).toBe(false);
    // The same account behind the same table is let through in a memo instruction: the refusal
    // hangs on what the card has to show, not on the use of tables.
    expect(await isRead('versioned-transaction', 0, alice, [note(1, gift.accounts)], OLD_HASH, [boris.address])).toBe(
      true,
    );
  });

  test('what it takes is whole where accounts that it pays into are out of sight', async () => {
    const owned = tokenAccountOf(alice.address, mints.usdc);
    const swap = { programAddress: MEMO, accounts: [{ address: owned, role: AccountRole.WRITABLE }] };
    const close = getCloseAccountInstruction({
      account: tokenAccountOf(alice.address, mints.usdy),
      destination: boris.address,
      owner: createNoopSigner(alice.address),
    });
    // The addresses passed in go into the lookup table. With the USDC account there, the reader
    // can't see what the first instruction writes to, and the closing that follows is marked as
    // taking "all" instead of "lamports".
    const taken = async (...table: Address[]) => {
      const bytes = bytesFor('versioned-transaction', compiled(0, alice, [swap, close], OLD_HASH, table));
      return (await read('versioned-transaction', bytes))?.instructions.map(({ takes }) => takes);
    };
    expect([await taken(), await taken(owned)]).toEqual([
      [undefined, 'lamports'],
      [undefined, 'all'],
    ]);
  });

  // Takes the detour through bytes on purpose: what is signed is what the reader made of them, not
  // the object compiled here. A refused request throws.
  const signAndSend = async (signer: Payer, type: Kind, transaction: Transaction) =>
    rig.run(signAndSendSolanaTransaction((await read(type, bytesFor(type, transaction)))!, rig.signer(signer)));

  test.each([
    ['message', 'legacy'],
    ['versioned-transaction', 0],
  ] as const)("signing a %s changes only the block hash and the wallet's slot", async (type, version) => {
    const me = rig.person(SOL);
    const instructions = [1n, 2n, 3n].map((part) => solTransfer(me.address, rig.person().address, (part * SOL) / 10n));
    const { signature } = await signAndSend(me, type, compiled(version, me, instructions));
    const { blockhash } = (await loadKit()).readTransaction(landedAs(signature));
    // Compiles the request again with the hash that landed, signs it and compares all bytes. Any
    // other change, such as an added instruction or a new order of accounts, would show.
    expect(landedAs(signature)).toEqual(wireOf(signedBy(me, compiled(version, me, instructions, blockhash))));
    expect(rig.recordsOf(me)).toMatchObject([{ id: signature, type: 'instructions', instructions: { length: 3 } }]);
  });

  test.each([
    ['transaction', 'legacy'],
    ['versioned-transaction', 0],
  ] as const)(
    'a %s that its payer has signed keeps that block hash, and the first signature is its id',
    async (type, version) => {
      const [me, payer] = [rig.person(SOL), rig.person(SOL)];
      // The payer's signature covers the whole message with its block hash. Putting in a newer one
      // would void it, and the wallet can't sign for the payer.
      const offered = signedBy(
        payer,
        compiled(version, payer, [solTransfer(me.address, payer.address, SOL)], rig.chain.blockhash),
      );
      // Moves the chain on, so that the hash in the request is no longer fresh when the wallet
      // signs.
      rig.chain.passSlots(3);
      const { signature } = await signAndSend(me, type, offered);
      // A transaction is known by its first signature, that of the fee payer. The wallet's own
      // stands second here and would find nothing on the chain.
      expect(signature).toBe(base58.encode(offered.signatures[payer.address]!));
      expect(landedAs(signature)).toEqual(wireOf(signedBy(me, offered)));
      // The bytes bring a hash but no height at which it expires, so the record has 0 in its
      // place.
      expect(rig.recordsOf(me)[0]?.lastBlockHash?.lastValidBlockHeight).toBe(0);
    },
  );

  test("makes new accounts, but never the wallet's own, which would be a program's from then on", async () => {
    const [me, maker, made] = [rig.person(SOL), rig.person(SOL), rig.person()];
    // The no-op signers only mark both accounts as having to sign. Who has really signed is
    // settled by signedBy, so a signature can be left out on purpose.
    const creation = ({ address }: Payer) => ({
      ...{ payer: createNoopSigner(maker.address), newAccount: createNoopSigner(address) },
      ...{ lamports: 2_100_000, space: 165, programAddress: TOKEN_PROGRAM_ADDRESS },
    });
    const offer = (...instructions: Instruction[]) =>
      signedBy(maker, compiled('legacy', maker, instructions, rig.chain.blockhash));
    const isRead = async (transaction: Transaction) => !!(await read('transaction', wireOf(transaction)));

    const theft = offer(getCreateAccountInstruction(creation(me)));
    // Fills the wallet's slot with 64 bytes that are no signature of its key. A check that only
    // asks whether the slot is filled would take the new account's consent as given.
    const rubbish = new Uint8Array(64).fill(7) as SignatureBytes;
    // Without a payer and with 0 lamports, the instruction moves no money and still hands the
    // account over to the program. A check that looks for payments would miss it.
    const { payer: _, ...unpaid } = creation(me);
    const thefts = [
      theft,
      { ...theft, signatures: { ...theft.signatures, [me.address]: rubbish } },
      offer(getCreateAccountAllowPrefundInstruction(creation(me))),
      offer(getCreateAccountAllowPrefundInstruction({ ...unpaid, lamports: 0 })),
    ];
    expect(await Promise.all(thefts.map(isRead))).toEqual([false, false, false, false]);

    const honest = offer(getCreateAccountInstruction(creation(made)), solTransfer(me.address, maker.address, SOL / 2n));
    // Refused as well while the new account hasn't signed: the reader isn't told the wallet's
    // address, so an unsigned new account might be the wallet. Once "made" has signed, the same
    // transaction is read and lands.
    expect(await isRead(honest)).toBe(false);
    expect((await signAndSend(me, 'transaction', signedBy(made, honest))).outcome).toEqual({ status: 'sent' });
    expect(rig.chain.machine.getAccount(made.address)).toMatchObject({ programAddress: TOKEN_PROGRAM_ADDRESS });
  });

  test('nothing is sent for a stranger, nor while another signature is missing', async () => {
    const me = rig.person(SOL);
    const failure = (...parts: Parameters<typeof compiled>) =>
      signAndSend(me, 'versioned-transaction', compiled(...parts)).catch(solanaErrorText);
    // The wallet has no slot in this transaction at all. In the next one it is the payer, but the
    // gift comes from alice, whose signature is missing.
    expect(await failure(0, alice, [gift])).toBe('Transaction signing failed');
    expect(await failure(0, me, [gift])).toBe('Transaction signing failed');
    expect(sends()).toEqual([]);
    expect(getErrorLogs().map(({ additionalData }) => additionalData)).toMatchObject([
      { context: 'sign' },
      { context: 'sign' },
    ]);
  });

  test('costs no more than was read, and neither does an order, if a token account is gone by then', async () => {
    const [me, friend] = [rig.person(SOL, 100n), rig.person()];
    // Nobody has agreed to any rent here, as if the account had still been there when the costs
    // were shown. An undefined agreedRent, where none was read, must not pass for consent either.
    const signer = { ...rig.signer(me), agreedRent: 0n };
    const unread = { ...signer, agreedRent: undefined };
    const bill = compiled('legacy', me, tokenTransfer(me.address, friend.address, mints.usdc, 5n));
    const request = (await read('transaction', wireOf(bill)))!;
    const order = orderOf(friend.address, 5n, { token: usdc });
    const before = rig.chain.balance(me.address);
    // Each act is wrapped in a function, so that it starts only when the loop gets to it. Orders
    // and requests are tried with both signers.
    const acts = [signer, unread].flatMap((signer) => [
      () => signAndSendSolanaOrder(order, signer),
      () => signAndSendSolanaTransaction(request, signer),
    ]);
    for (const act of acts) {
      expect(await rig.run(act()).catch(solanaErrorText)).toMatch(/^Network fee: \+0\.001\d+ SOL$/);
    }
    expect(rig.chain.balance(me.address)).toBe(before);
  });

  test('costs what stands below it, and so does an order, whether or not the token account is there', async () => {
    const me = rig.person(SOL, 100n);
    // Measures what the wallet has really lost, fee and rent together, whatever the transaction
    // itself claims.
    const losses = async (act: () => Promise<unknown>) => {
      const before = rig.chain.balance(me.address);
      await act();
      return before - rig.chain.balance(me.address);
    };
    // The order and the request pay different people. With the same recipient, the order would
    // have made the account already, and the request would never meet a missing one.
    const friend = rig.person();
    const order = orderOf(friend.address, 5n, { token: usdc });
    const other = rig.person();
    const swap = () =>
      compiled('legacy', me, tokenTransfer(me.address, other.address, mints.usdc, 5n), rig.chain.blockhash);
    const shown: bigint[] = [];
    const lost: bigint[] = [];
    for (const _ of ['missing', 'there']) {
      const built = await buildSolanaTransaction({ order, sender: me.address, solanaClients: rig.nodes });
      // Has to be worked out before the payment: afterwards the account exists, and its rent would
      // no longer be counted.
      shown.push(feeOf(readTransaction(built.transaction)) + built.accountCost);
      lost.push(await losses(() => pay(me, order)));

      const { instructions } = (await read('transaction', wireOf(swap())))!;
      const accounts = newAccountsPaidBy(me.address, instructions);
      // The same instructions cost somebody who isn't their payer nothing.
      expect(newAccountsPaidBy(friend.address, instructions)).toEqual([]);
      shown.push(feeOf(swap()) + (await rentOfMissing(accounts, rig.nodes.client)));
      lost.push(await losses(() => signAndSend(me, 'transaction', swap())));
    }

    // One that is closed in favour of somebody else has to be paid for again.
    const [account, owner] = [tokenAccountOf(me.address, mints.usdy), createNoopSigner(me.address)];
    // Minting nothing opens an empty account, at the treasury's cost. Only an empty one can be
    // closed.
    rig.chain.act(treasury, ...minting(me.address, mints.usdy, 0n));
    const close = getCloseAccountInstruction({ account, destination: friend.address, owner });
    const [open] = tokenTransfer(me.address, me.address, mints.usdy, 0n);
    // Each closing gives the rent to the friend, and the next opening takes it from the wallet
    // again. The second opening in a row finds the account there and costs nothing. That makes two
    // rents, although the account exists before and after.
    const round = compiled('legacy', me, [close, open!, open!, close, open!], rig.chain.blockhash);
    const { instructions } = (await read('transaction', wireOf(round)))!;
    shown.push(feeOf(round) + (await rentOfMissing(newAccountsPaidBy(me.address, instructions), rig.nodes.client)));
    lost.push(await losses(() => signAndSend(me, 'transaction', round)));

    const rent = rig.chain.machine.minimumBalanceForRentExemption(165n);
    // In the order of the pushes: order and request with the account missing, the same two with it
    // there, then the round of closings.
    expect(lost).toEqual([rent + 5000n, rent + 5000n, 5000n, 5000n, 2n * rent + 5000n]);
    expect(shown).toEqual(lost);
  });
});
