/*
 * Tests the DNS helpers without a network: name checks, the byte form of names, record payloads,
 * the walk from resolver to resolver and the getters of items. The clients are small objects with
 * canned answers. For resolveDomain the answers are looked up by resolver and remaining name, and
 * the questions are recorded so that a test can compare their order.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { describe, expect, test } from 'vitest';
import { Address } from '../address';
import { toHex, utf8 } from '../bytes';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { TonClient4 } from '../client/TonClient4';
import type { TupleItem } from '../tlb/stack';
import { domainToBytes, validateDomain } from './domain';
import { getAuctionInfo, getDnsData, getDnsLastFillUpTime } from './items';
import {
  categoryToBN,
  createNextResolverRecord,
  createSmartContractAddressRecord,
  DNS_CATEGORY_SITE,
  editResolverPayload,
  editWalletPayload,
} from './records';
import { resolveDomain } from './resolveDomain';

/**
 * Fills the hash with one byte, so that hash[0] alone tells the resolvers apart in the fake
 * client's keys.
 */
const address = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
const [root, zone, wallet] = [address(1), address(2), address(3)];

// The last label needs at least 4 characters, so sub.abcd passes and a.abc fails. The two long
// names sit on either side of the limit of 126.
test.each([
  ['abc', false],
  ['abcd', true],
  ['-abcd', false],
  ['abcd-', false],
  ['ab-cd', true],
  ['sub.abcd', true],
  ['a.abc', false],
  ['a..abcd', false],
  ['Abcd', false],
  ['', false],
  ['a'.repeat(126), true],
  ['a'.repeat(127), false],
])('validateDomain(%s) is %s', (name, isValid) => {
  expect(validateDomain(name)).toBe(isValid);
});

test('domainToBytes', () => {
  expect(toHex(domainToBytes('Alice.ton'))).toBe('00746f6e00616c69636500');
  expect(toHex(domainToBytes('.'))).toBe('00');
  // 125 letters and their closing zero byte make 126, which is no longer below 126, so no zero
  // byte is put in front.
  expect(domainToBytes('a'.repeat(125))).toHaveLength(126);
  // The emoji lie outside both forbidden ranges, so the check has to go on to the space at the end
  // of that name.
  const refused = {
    '': 'empty domain',
    'a b': '0..32',
    'a\tb': '0..32',
    'a\x80': '127..159',
    '😀😀a ': '0..32',
    'a..ton': 'empty component',
  };
  for (const [domain, error] of Object.entries(refused)) {
    expect(() => domainToBytes(domain)).toThrow(error);
  }
});

test('payloads that change a record', () => {
  // Written out by hand: operation, query id 0, the category's hash as 32 bytes and the record in
  // a reference. One address goes in as toString gives it and the other in raw form, so both
  // spellings are parsed.
  const wanted = (category: string, record: Cell) =>
    beginCell()
      .storeUint(0x4eb1f0f9, 32)
      .storeUint(0, 64)
      .storeBytes(sha256(utf8.encode(category)))
      .storeRef(record)
      .endCell();
  expect(editWalletPayload(wallet.toString()).equals(wanted('wallet', createSmartContractAddressRecord(wallet)))).toBe(
    true,
  );
  expect(
    editResolverPayload(zone.toRawString()).equals(wanted('dns_next_resolver', createNextResolverRecord(zone))),
  ).toBe(true);
  expect(categoryToBN('')).toBe(0n);
});

describe('resolveDomain', () => {
  type Answers = Record<string, [number, Cell | null]>;

  /** Resolvers by the name (hexadecimal) that they are asked for. */
  const resolve = async (answers: Answers, category: string, oneStep?: boolean) => {
    const asked: string[] = [];
    const client = {
      getNewestBlock: async () => ({ seqno: 5, now: 0 }),
      runMethod: async (seqno: number, resolver: Address, method: string, [name, id]: TupleItem[]) => {
        // Each step must read at the block that getNewestBlock gave, here 5.
        expect([seqno, method, id]).toEqual([5, 'dnsresolve', { type: 'int', value: categoryToBN(category) }]);
        const slice = (name as { cell: Cell }).cell.beginParse();
        const key = `${resolver.hash[0]} ${toHex(slice.loadBytes(slice.remainingBits / 8))}`;
        asked.push(key);
        // A question that the test didn't list finds undefined here, and the destructuring throws.
        const [bits, cell] = answers[key]!;
        return { result: [{ type: 'int', value: BigInt(bits) }, cell ? { type: 'cell', cell } : { type: 'null' }] };
      },
    } as unknown as TonClient4;
    const retry = <T>(_: string, step: () => Promise<T>) => step();
    const found = await resolveDomain(client, root, 'alice.ton', category, { retry, oneStep });
    return { found, asked };
  };

  // The root (1) is asked for all 11 bytes. Its answer of 40 bits covers the first 5, \0ton\0,
  // which leaves the zone (2) with the 6 bytes of alice\0, or 48 bits.
  const whole = '1 00746f6e00616c69636500';
  const rest = '2 616c69636500';
  const viaZone = (bits: number, record: Cell | null): Answers => ({
    [whole]: [40, createNextResolverRecord(zone)],
    [rest]: [bits, record],
  });

  test('goes on at the next resolver with the rest of the name', async () => {
    const { found, asked } = await resolve(viaZone(48, createSmartContractAddressRecord(wallet)), 'wallet');
    expect((found as Address).equals(wallet)).toBe(true);
    expect(asked).toEqual([whole, rest]);
  });

  test('other categories give their record, or the resolver itself', async () => {
    const site = beginCell().storeUint(1, 8).endCell();
    expect((await resolve(viaZone(48, site), DNS_CATEGORY_SITE)).found).toBe(site);
    const next = await resolve(viaZone(48, createNextResolverRecord(wallet)), 'dns_next_resolver');
    expect((next.found as Address).equals(wallet)).toBe(true);
    // With oneStep the zone is not asked, so its answer here has no effect; the zone's address
    // from the root's record is the result.
    const first = await resolve(viaZone(0, null), 'dns_next_resolver', true);
    expect((first.found as Address).equals(zone)).toBe(true);
    expect((await resolve(viaZone(0, null), 'wallet', true)).found).toBeNull();
  });

  test('a name without the record gives null', async () => {
    expect((await resolve(viaZone(48, null), 'wallet')).found).toBeNull();
    // Zero resolved bits mean no record, even when a cell comes along.
    expect((await resolve(viaZone(0, Cell.EMPTY), 'wallet')).found).toBeNull();
  });

  // These are the zone's answers about its 48 bits: 12 is no whole number of bytes, −8 is negative
  // and 56 is more than was asked. The last two cover the whole name but lack the wallet record's
  // prefix.
  test.each([
    [12, createSmartContractAddressRecord(wallet), 'domain split not at a component boundary'],
    [-8, createNextResolverRecord(zone), 'domain split not at a component boundary'],
    [56, createSmartContractAddressRecord(wallet), 'invalid response 56/48'],
    [48, createNextResolverRecord(wallet), 'Invalid dns record value prefix'],
    [48, Cell.EMPTY, 'Invalid dns record value prefix'],
  ])('%i resolved bits with a bad answer fail', async (bits, record, error) => {
    await expect(resolve(viaZone(bits, record), 'wallet')).rejects.toThrow(error);
  });
});

test('data of DNS items', async () => {
  const clientWith = (...result: TupleItem[]) => ({ runMethod: async () => ({ result }) }) as unknown as TonClient4;
  const int = (value: number): TupleItem => ({ type: 'int', value: BigInt(value) });
  const slice = (of: Address): TupleItem => ({ type: 'slice', cell: beginCell().storeAddress(of).endCell() });
  const content: TupleItem = { type: 'cell', cell: Cell.EMPTY };

  expect(await getAuctionInfo(clientWith(slice(wallet), int(7), int(9)), 5, zone)).toEqual({
    maxBidAddress: wallet,
    maxBidAmount: 7n,
    auctionEndTime: 9,
  });
  expect(await getAuctionInfo(clientWith({ type: 'null' }, int(0), int(0)), 5, zone)).toBeNull();

  // A getter says true as −1. With init 0 the owner slice is still sent, and the result must leave
  // it out.
  const item = (init: number) => clientWith(int(init), int(6), slice(zone), slice(wallet), content);
  const data = { index: 6n, collectionAddress: zone, contentCell: Cell.EMPTY };
  expect(await getDnsData(item(-1), 5, zone)).toEqual({ ...data, isInitialized: true, ownerAddress: wallet });
  expect(await getDnsData(item(0), 5, zone)).toEqual({ ...data, isInitialized: false, ownerAddress: null });
  await expect(getDnsData(clientWith(), 5, zone)).rejects.toThrow();

  expect(await getDnsLastFillUpTime(clientWith(int(8)), 5, zone)).toBe(8);
  expect(await getDnsLastFillUpTime(clientWith({ type: 'null' }), 5, zone)).toBe(0);
});
