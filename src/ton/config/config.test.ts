/*
 * Checks the configuration parsers in two ways. A mainnet configuration, taken from the sandbox
 * package, is rewritten, read whole and read with parameters taken out. Cells built by hand then
 * cover further cases: other or unknown tags, limits and malformed fields. These cells must match
 * the parsers bit for bit, since a parser reads its fields in sequence and a wrong width shifts
 * everything after it.
 */
import { defaultConfig } from '@ton/sandbox/dist/config/defaultConfig.js';
import { describe, expect, test } from 'vitest';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { int, ref, uint } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { readOnly } from './fields';
import { parseFullConfig } from './fullConfig';
import { configParseGasLimitsPrices } from './gasPrices';
import { loadConfigParamById, loadConfigParamsAsSlice } from './params';
import { configParse18 } from './storagePrices';
import { configParseValidatorSet } from './validatorSet';
import { configParse12, configParseWorkchainDescriptor } from './workchains';

describe("the mainnet's configuration", () => {
  test('is the same when written anew', () => {
    const root = Cell.fromBase64(defaultConfig);
    const written = new Dictionary(int(32), ref);
    for (const [id, cell] of new Dictionary(int(32), ref, root)) {
      written.set(id, cell);
    }
    // Equal roots mean that the writer lays out keys and forks just as they are in the
    // configuration it was given.
    expect(written.toCell()!.equals(root)).toBe(true);
  });

  test('is read whole', () => {
    const config = parseFullConfig(loadConfigParamsAsSlice(defaultConfig));
    expect(config.validatorSets.currentValidators).toMatchObject({ total: 324, main: 100 });
    expect(config.validatorSets.currentValidators!.list.size).toBe(324);
    // Gas prices are in 1/65,536 nanoton: 26,214,400 is 400 nanotons per unit.
    expect(config.gasPrices.workchain.other.gasPrice).toBe(26_214_400n);
    expect(config.dnsRootAddress?.toString()).toBe('Ef_lZ1T4NCb2mwkme9h2rJfESCE0W34ma9lWp7-_uY3zXDvq');
    expect(config.electorAddress.toRawString()).toBe(`-1:${'3'.repeat(64)}`);
    expect(config.workchains.get(0)).toMatchObject({ active: true, format: { vmVersion: -1 } });
    expect(config.storagePrices[0]).toMatchObject({ bit_price_ps: 1n, cell_price_ps: 500n });
    expect(config.msgPrices.workchain).toMatchObject({ lumpPrice: 400_000n, firstFrac: 21_845 });
    expect(config.validators).toMatchObject({ validatorsElectedFor: 65_536, maxValidators: 400 });
  });

  test('may lack some parameters and must have others', () => {
    // delete changes the dictionary in place, so the load sits inside the helper instead of being
    // shared by the calls.
    const without = (...ids: number[]) => {
      const params = loadConfigParamsAsSlice(defaultConfig);
      for (const id of ids) {
        params.delete(id);
      }
      return parseFullConfig(params);
    };
    expect(without(4, 8, 36, 40, 71)).toMatchObject({
      dnsRootAddress: null,
      globalVersion: { version: 0, capabilities: 0n },
      validatorSets: { nextValidators: null },
      validatorsPunish: null,
      bridges: { ethereum: null },
    });
    // Removed one at a time, so that each is shown to be required by itself.
    for (const id of [0, 1, 5, 11, 12, 15, 16, 17, 18, 20, 21, 24, 25, 28, 29]) {
      expect(() => without(id)).toThrow('Invalid config');
    }
  });

  test('gives one parameter by its number', () => {
    expect(configParseGasLimitsPrices(loadConfigParamById(defaultConfig, 20)!.beginParse()).other.gasPrice).toBe(
      655_360_000n,
    );
    expect(loadConfigParamById(defaultConfig, 999)).toBeUndefined();
  });
});

test('storage prices come in order of time', () => {
  // Only the writing side is used here, so load is a stub. The value of an entry is its start
  // time.
  const prices = new Dictionary<number, number>(uint(32), {
    load: () => 0,
    store: (time, builder) =>
      builder
        .storeUint(0xcc, 8)
        .storeUint(time, 32)
        .storeUint(1, 64)
        .storeUint(2, 64)
        .storeUint(3, 64)
        .storeUint(4, 64),
  });
  // Set out of order; the parser must give the periods by key, 0, 1, 2, which here is also the
  // order of time.
  prices.set(2, 300).set(0, 100).set(1, 200);
  expect(configParse18(prices.toCell()!.beginParse()).map((period) => period.utime_since)).toEqual([100, 200, 300]);
});

test('a validator set', () => {
  // 0x20001 packs two 16-bit counts: total 2 in the upper half, main 1 in the lower.
  const header = (tag: number) =>
    beginCell().storeUint(tag, 8).storeUint(5, 32).storeUint(6, 32).storeUint(0x20001, 32);
  const empty = header(0x12).storeUint(7, 64).storeBit(0).endCell();
  expect(configParseValidatorSet(empty.beginParse())).toEqual({
    timeSince: 5,
    timeUntil: 6,
    total: 2,
    main: 1,
    totalWeight: 7n,
    list: new Map(),
  });
  // An unknown tag gives null, unlike a bad key tag in a validator entry, which throws.
  expect(configParseValidatorSet(header(0x13).endCell().beginParse())).toBeNull();

  const list = (keyTag: number) =>
    new Dictionary<number, number>(uint(16), {
      load: () => 0,
      store: (weight, builder) =>
        builder
          .storeUint(0x53, 8)
          .storeUint(keyTag, 32)
          .storeBytes(new Uint8Array(32).fill(weight))
          .storeUint(weight, 64),
    })
      .set(0, 1)
      .set(1, 2);
  // Tag 0x11 has no total weight, and its dictionary is stored directly, without the leading bit
  // that 0x12 has.
  const older = (keyTag: number) =>
    header(0x11)
      .storeWritable((builder) => list(keyTag).storeDirect(builder))
      .endCell();
  const validators = configParseValidatorSet(older(0x8e81278a).beginParse())!;
  expect(validators.totalWeight).toBeNull();
  expect(validators.list.get(1)).toEqual({ publicKey: new Uint8Array(32).fill(2), weight: 2n, adnlAddress: null });
  expect(() => configParseValidatorSet(older(1).beginParse())).toThrow('Invalid config');
});

test('workchains', () => {
  // The defaults make a valid descriptor, and each option changes one field. Runs of zeros cover
  // several neighbouring fields at once.
  const descriptor = (change: { format?: number; timings?: number; depth?: number }) =>
    beginCell()
      .storeUint(0xa7, 8)
      .storeUint(0, 32 + 24 + 16)
      .storeBytes(new Uint8Array(64))
      .storeUint(0, 32)
      .storeUint(change.format ?? 1, 4)
      .storeInt(-1, 32)
      .storeUint(0, 64)
      .storeUint(change.timings ?? 0, 4)
      .storeUint(0, 128)
      .storeUint(change.depth ?? 63, 8)
      .endCell()
      .beginParse();
  expect(configParseWorkchainDescriptor(descriptor({})).workchain_v2).toMatchObject({
    persistent_state_split_depth: 63,
  });
  expect(() => configParseWorkchainDescriptor(descriptor({ format: 0 }))).toThrow('Invalid config');
  expect(() => configParseWorkchainDescriptor(descriptor({ timings: 1 }))).toThrow(
    'Invalid WcSplitMergeTimings tag expected 0!',
  );
  // 63 is accepted above, so 64 is the first value refused.
  expect(() => configParseWorkchainDescriptor(descriptor({ depth: 64 }))).toThrow(
    new RangeError('Invalid persistent_state_split_depth: 64 expected <= 63'),
  );
  // A single 0 bit is an empty dictionary.
  expect(() => configParse12(beginCell().storeBit(0).endCell().beginParse())).toThrow('No workchains exist');
});

test('what is only read refuses to be written', () => {
  const dictionary = new Dictionary(
    uint(8),
    readOnly((slice) => slice.loadUint(8)),
  ).set(1, 2);
  // set only keeps the value in memory; the missing writer matters once toCell serializes it.
  expect(() => dictionary.toCell()).toThrow('not implemented');
});
