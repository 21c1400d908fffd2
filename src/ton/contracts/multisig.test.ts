import { expect, test, vi } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { ContractProvider, ContractState } from '../client/provider.types';
import { keyPairFromSeed, verify } from '../keys/sign';
import { internal, loadMessageRelaxed } from '../tlb/message';
import { MultisigWallet } from './multisig';
import { MultisigOrder, MultisigOrderBuilder } from './multisigOrder';

/**
 * Fixed seeds give the same keys on each run. The owner with index 0 has the seed of ones, index 2
 * the seed of threes.
 */
const keys = [1, 2, 3].map((byte) => keyPairFromSeed(new Uint8Array(32).fill(byte)));
const publicKeys = keys.map(({ publicKey }) => publicKey);
/**
 * Nothing runs this code. It only has to be a cell, from which the initial state and the address
 * follow.
 */
const code = beginCell().storeUint(1, 8).endCell();
const message = internal({ to: new Address(0, new Uint8Array(32)), value: 5n });

function anOrder(): MultisigOrder {
  const builder = new MultisigOrderBuilder(7, 0);
  builder.addMessage(message, 3);
  return builder.build();
}

/**
 * Has just the two provider methods that the wallet calls here, hence the cast. The state stays as
 * given: posting a body doesn't deploy anything.
 */
function chain(state: ContractState['state'] = { type: 'uninit' }) {
  const posted: Cell[] = [];
  const provider = {
    getState: async () => ({ state }),
    external: async (body: Cell) => void posted.push(body),
  } as unknown as ContractProvider;
  return { provider, posted };
}

test('an order holds up to four messages and expires two hours from the last one', () => {
  // The 900 milliseconds show that the expiry is cut to whole seconds: 1,700,000,000 + 7200 =
  // 1,700,007,200, which stands in the upper 32 bits of the 64-bit field.
  vi.useFakeTimers({ now: 1_700_000_000_900 });
  try {
    const builder = new MultisigOrderBuilder(7, 0);
    for (let i = 0; i < 4; i++) {
      builder.addMessage(message, i);
    }
    // Each message takes a reference, and a cell has room for four.
    expect(() => builder.addMessage(message, 0)).toThrow('only 4 refs are allowed');
    const payload = builder.build().payload.beginParse();
    expect([payload.loadUint(32), payload.loadUintBig(64)]).toEqual([7, 1_700_007_200n << 32n]);
    expect([0, 1, 2, 3].map(() => payload.loadUint(8))).toEqual([0, 1, 2, 3]);
    expect(loadMessageRelaxed(payload.loadRef().beginParse()).info).toMatchObject({ value: { coins: 5n } });
  } finally {
    // Runs even when an expectation fails, so that the fake clock doesn't reach the other tests.
    vi.useRealTimers();
  }
});

test('signatures stand in descending order of their owners, and survive the way through a cell', () => {
  const order = anOrder();
  order.sign(0, keys[0]!.secretKey);
  const hash = order.sign(2, keys[2]!.secretKey);
  expect(verify(hash, order.signatures.get(2)!, publicKeys[2]!)).toBe(true);

  const cell = order.toCell(1).beginParse();
  expect(cell.loadUint(8)).toBe(1);
  // Each link holds a signature of 512 bits, its owner's index and maybe a reference to the next
  // link. The clone leaves `cell` where it is, since `fromCell` below needs the part after the
  // first byte with this reference still in it.
  const first = cell.clone().loadMaybeRef()!.beginParse();
  expect(first.skip(512).loadUint(8)).toBe(2);
  expect(first.loadMaybeRef()!.beginParse().skip(512).loadUint(8)).toBe(0);

  const read = MultisigOrder.fromCell(cell.asCell());
  expect(read.payload.equals(order.payload)).toBe(true);
  expect(new Map([...read.signatures].sort())).toEqual(order.signatures);
});

test('a signature is taken from its owner only', () => {
  const wallet = new MultisigWallet(publicKeys, 0, 7, 2, { code });
  const [order, other] = [anOrder(), anOrder()];
  // Both orders have the same content and so the same hash, which is why a signature made on one
  // holds for the other.
  const hash = other.sign(1, keys[1]!.secretKey);
  expect(hash).toEqual(order.payload.hash());
  const signature = other.signatures.get(1)!;
  // Index 0 belongs to an owner with another key, and 9 to nobody. Both fail alike.
  for (const index of [0, 9]) {
    expect(() => order.addSignature(index, signature, wallet)).toThrow('invalid signature');
  }
  order.addSignature(1, signature, wallet);
  other.clearSignatures();
  other.unionSignatures(order);
  expect([...other.signatures.keys()]).toEqual([1]);
});

test('an order is sent under the index that its owner has on the chain', async () => {
  // Owner 1 is gone: the others keep their indexes.
  const gapped = new Map([
    [0, publicKeys[0]!],
    [2, publicKeys[2]!],
  ]);
  const deployed = new MultisigWallet(gapped, 0, 7, 2, { code });
  const { provider, posted } = chain({ type: 'active', code: null, data: deployed.init!.data.toBoc() });
  const wallet = await MultisigWallet.fromAddress(deployed.address, { provider });
  expect(wallet).toMatchObject({ walletId: 7, k: 2, workchain: 0, address: deployed.address });

  await wallet.sendOrder(anOrder(), keys[2]!.secretKey);
  const body = posted[0]!.beginParse();
  // The signature covers the hash of all that follows it, and that part starts with the owner's
  // index: 2, though this key is the second entry of the map.
  const signature = body.loadBytes(64);
  expect(verify(body.asCell().hash(), signature, publicKeys[2]!)).toBe(true);
  expect(body.loadUint(8)).toBe(2);
  await expect(wallet.sendOrder(anOrder(), keys[1]!.secretKey)).rejects.toThrow('public key is not an owner');
});

test('a new wallet needs its code, and a provider to send', async () => {
  expect(() => new MultisigWallet(publicKeys, 0, 7, 2)).toThrow('A new multisig wallet needs its code');
  const wallet = new MultisigWallet(publicKeys, 0, 7, 2, { code });
  await expect(wallet.deployExternal()).rejects.toThrow('you must specify provider');
  const { provider, posted } = chain();
  await wallet.deployExternal(provider);
  expect(posted).toEqual([Cell.EMPTY]);
  await expect(MultisigWallet.fromAddress(wallet.address, {})).rejects.toThrow('Either provider or client');
  await expect(MultisigWallet.fromAddress(wallet.address, { provider })).rejects.toThrow('Contract must be active');
});
