/*
 * Checks the v5r1 wallet in two ways: against fixed hashes, and by running its requests on its own
 * contract code with an account held in memory. `beforeAll` derives the keys and the wallet that
 * the tests share, while `usedAccount` builds a fresh state for each test that runs messages, so
 * none of them sees the changes of another. The other tests run no contract: they write action
 * lists and wallet ids and read them back, or expect an error.
 */
import { beforeAll, expect, test } from 'vitest';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { readAccount, writeAccount } from '../../../../localnet/ton/account';
import { runMessage, runMethod } from '../../../../localnet/ton/oneAccount';
import { Address } from '../../address';
import { toHex } from '../../bytes';
import { beginCell } from '../../cell/Builder';
import type { Cell } from '../../cell/Cell';
import type { ContractProvider } from '../../client/provider.types';
import { toNano } from '../../coins';
import { commentBody } from '../../comment';
import { mnemonicToKeyPair } from '../../keys/mnemonic';
import { type KeyPair, sign } from '../../keys/sign';
import { external, internal, type Message, storeMessage } from '../../tlb/message';
import { TupleReader } from '../../tlb/stack';
import { loadTransaction } from '../../tlb/transaction';
import type { OutActionV5 } from '../outActions';
import { loadOutListExtendedV5R1, storeOutListExtendedV5R1 } from './actions';
import { WalletContractV5R1 } from './WalletContractV5R1';
import { loadWalletIdV5R1, packWalletIdV5R1 } from './walletId';

/**
 * The hashes in the first table cover signatures made with the keys of these words, so another
 * phrase would change them.
 */
const phrase =
  'hospital stove relief fringe tongue always charge angry urge sentence again match ' +
  'nerve inquiry senior coconut label tumble carry category beauty bean road solution';
const v4R2 = Address.parse('EQAYZ-rchbaHK4IUkCvcyl3V8spcAnO8IBRCNvS3are-CeFV');
const v3R2 = Address.parse('EQDbuMbjSKj1IkoMU-whUDd5v2Om4G6tVwrwBxlrBmBtqwBO');

const a = internal({ to: v4R2, value: toNano('1'), body: commentBody('hello') });
const b = internal({ to: v4R2, value: toNano('0.5') });
const sendMsg = (outMsg: Message): OutActionV5 => ({ type: 'sendMsg', mode: 1, outMsg });
const allow = (address: Address): OutActionV5 => ({ type: 'addExtension', address });

let keys: KeyPair;
let wallet: WalletContractV5R1;
// Vitest collects the `test.each` tables before this hook runs, so their rows can't use `keys` or
// `wallet`.
beforeAll(async () => {
  keys = await mnemonicToKeyPair(phrase.split(' '), pbkdf2Sha512);
  wallet = WalletContractV5R1.create({ publicKey: keys.publicKey });
});

/** The wallet after seven requests. */
function usedAccount(): Cell {
  // Reads and writes go in step: one bit, the 32-bit counter raised by 7, then whatever `first`
  // still holds. Reading out of turn would shift the later fields. The contract then expects seqno
  // 7.
  const first = wallet.init.data.beginParse();
  const data = beginCell()
    .storeBit(first.loadBit())
    .storeUint(first.loadUint(32) + 7, 32)
    .storeSlice(first);
  return writeAccount({ address: wallet.address, balance: toNano('10'), code: wallet.init.code, data: data.endCell() });
}

// Each row gives the kind of authorization, the actions, the number of messages that the contract
// must send and the hash of the signed request. The second row has three actions but one message,
// since allowing an extension only changes the wallet's data.
test.each([
  [undefined, [sendMsg(a), sendMsg(b)], 2, 'd8240aa936f0b8b3435f6cd9902add73d2efb63de0f53510264d6bdc50b9ad8f'],
  [
    undefined,
    [sendMsg(a), allow(v4R2), allow(v3R2)],
    1,
    '9c60fee5a14bcea15d9805fbbd442d5e5bb5b17077f2061efc952ede9aa8da74',
  ],
  ['internal', [sendMsg(a)], 1, '60e44d8a187ae68ea28a547dec38af7d34c9401442ba7d89d241e0d1c6da4978'],
] as const)(
  'a request (%s) is the one that other programs sign, and the contract runs it',
  async (authType, actions, messages, hash) => {
    // The deadline must lie after 1_790_000_000, the time at which the message runs below, or the
    // contract would refuse the request.
    const request = await wallet.createRequest({
      seqno: 7,
      timeout: 1_800_000_000,
      authType,
      actions,
      secretKey: keys.secretKey,
    });
    expect(toHex(request.hash())).toBe(hash);

    const outer = authType
      ? internal({ to: wallet.address, value: toNano('0.1'), body: request })
      : external({ to: wallet.address, body: request });
    // Only an internal message has a sender to set. This one is no extension of the wallet, so the
    // request gets through by its signature.
    if (outer.info.type === 'internal') outer.info.src = v4R2;
    const result = runMessage(usedAccount(), beginCell().storeWritable(storeMessage(outer)).endCell(), 1_790_000_000);
    if (!result.accepted) throw new Error(result.error);
    expect(loadTransaction(result.transaction.beginParse()).outMessages).toHaveLength(messages);
  },
);

test('an extension is allowed and forbidden again, and may send without a signature', async () => {
  let account = usedAccount();
  // Each accepted message replaces `account`, so the steps below build on each other and can't
  // change places. A refused one raises and leaves the state as it was.
  const run = (message: Message) => {
    const result = runMessage(account, beginCell().storeWritable(storeMessage(message)).endCell(), 1_790_000_000);
    if (!result.accepted) throw new Error(result.error);
    account = result.account;
    return loadTransaction(result.transaction.beginParse()).outMessages;
  };
  // Answers from the current `account` at each call, so a getter sees what the last send changed.
  const provider = {
    getState: async () => ({ state: { type: 'active', data: readAccount(wallet.address, account).data?.toBoc() } }),
    get: async (method: string) => {
      const { exitCode, stack } = runMethod(wallet.address, account, method, [], 1_790_000_000);
      expect(exitCode).toBe(0);
      return { stack: new TupleReader(stack) };
    },
    external: async (body: Cell) => void run(external({ to: wallet.address, body })),
  } as unknown as ContractProvider;
  // The contract knows an extension by the sender of the message, hence the `src` set on a copy of
  // `info`.
  const fromExtension = (body: Cell) => {
    const message = internal({ to: wallet.address, value: toNano('0.1'), body });
    return run({ ...message, info: { ...message.info, src: v3R2 } as Message['info'] });
  };
  // The same cell goes in before and after v3R2 is allowed. It is given neither seqno nor key, so
  // the wallet's list of extensions decides what happens.
  const request = wallet.createTransfer({ authType: 'extension', messages: [a], sendMode: 1 });

  expect(fromExtension(request)).toEqual([]);
  await wallet.sendAddExtension(provider, { seqno: 7, secretKey: keys.secretKey, extensionAddress: v3R2 });
  expect(await wallet.getExtensionsArray(provider)).toEqual([v3R2]);
  expect(fromExtension(request)).toHaveLength(1);

  // Adding the extension took the counter from 7 to 8; the requests that came from the extension
  // left it alone.
  expect(await wallet.getSeqno(provider)).toBe(8);
  const signer = async (unsigned: Cell) => sign(unsigned.hash(), keys.secretKey);
  await wallet.sendRemoveExtension(provider, { seqno: 8, signer, extensionAddress: v3R2 });
  expect(await wallet.getExtensionsArray(provider)).toEqual([]);
  expect(await wallet.getIsSecretKeyAuthEnabled(provider)).toBe(true);

  // Removing the extension used seqno 8. `sender` is given no seqno here, and its request takes
  // the counter from 9 to 10.
  await wallet.sender(provider, keys.secretKey).send({ to: v4R2.toString(), value: '1.5', body: 'hello' });
  expect(await wallet.getSeqno(provider)).toBe(10);
});

test('an action list reads back, messages in the order in which the chain sends them', () => {
  const changes: OutActionV5[] = [allow(v4R2), { type: 'setIsPublicKeyEnabled', isEnabled: false }, allow(v3R2)];
  // The two kinds are mixed here. The messages go in as a, b and come back as b, a, followed by
  // the three changes in their written order.
  const actions = [allow(v4R2), sendMsg(a), changes[1]!, sendMsg(b), allow(v3R2)];
  const cell = beginCell().storeWritable(storeOutListExtendedV5R1(actions)).endCell();
  const [first, second, ...others] = loadOutListExtendedV5R1(cell.beginParse());
  expect([first, second]).toMatchObject([{ outMsg: { info: b.info } }, { outMsg: { info: a.info } }]);
  expect(others).toEqual(changes);
});

test('refuses what the wallet does not do', () => {
  const args = { seqno: 7, secretKey: keys.secretKey };
  const messages = (count: number) => Array.from({ length: count }, () => a);
  expect(wallet.createTransfer({ ...args, messages: messages(255), sendMode: 3 }).refs).toHaveLength(1);
  expect(() => wallet.createTransfer({ ...args, messages: messages(256), sendMode: 3 })).toThrow(
    'Maximum number of OutActions in a single request is 255',
  );
  // The cast gets the action past the compiler, so that the check at run time is reached.
  const setCode = { type: 'setCode', newCode: wallet.init.code } as unknown as OutActionV5;
  expect(() => wallet.createRequest({ ...args, actions: [setCode] })).toThrow('Unknown action typesetCode');
  // The first bit says that there is no message list, the second that a change follows; 0xab is
  // none of the tags 2, 3 and 4.
  const list = beginCell().storeBit(false).storeBit(true).storeUint(0xab, 8).endCell();
  expect(() => loadOutListExtendedV5R1(list.beginParse())).toThrow('Unknown extended out action tag 0xab');
});

// In the first row the leading 1 bit and 31 zeros make 0x80000000, and XOR with -239 (0xFFFFFF11)
// gives 0x7FFFFF11, or 2147483409. The number 5 has a leading 0 bit, and 5 ^ -239 is -236. The row
// without a result tests only the way back, with the largest 15-bit number.
test.each([
  [-239, { workchain: 0, walletVersion: 'v5r1', subwalletNumber: 0 }, 2147483409],
  [-3, { workchain: 0, walletVersion: 'v5r1', subwalletNumber: 0 }, 2147483645],
  [-239, { workchain: 0, walletVersion: 'v5r1', subwalletNumber: 1 }, 2147483408],
  [-239, { workchain: -1, walletVersion: 'v5r1', subwalletNumber: 32767 }, undefined],
  [-239, 5, -236],
] as const)('wallet id of network %d and context %o', (networkGlobalId, context, packed) => {
  const field = packWalletIdV5R1({ networkGlobalId, context });
  if (packed !== undefined) expect(field).toBe(packed);
  expect(loadWalletIdV5R1(field, networkGlobalId)).toEqual({ networkGlobalId, context });
  const cell = beginCell().storeInt(field, 32).endCell();
  expect(loadWalletIdV5R1(cell.beginParse(), networkGlobalId)).toEqual({ networkGlobalId, context });
  expect(loadWalletIdV5R1(cell.beginParse().loadBytes(4), networkGlobalId)).toEqual({ networkGlobalId, context });
});
