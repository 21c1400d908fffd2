/*
 * Pins wallet codes and addresses to known values. An address is the hash of the initial code and
 * data, so a change in either shows up as another address. The code hashes are checked by
 * themselves first, which helps to tell a wrong code from wrong data when an address test fails.
 * The last tests cover the choice of contract by version and the defaults of wallet ids. One
 * public key serves throughout, because the expected addresses depend on it.
 */
import { expect, test } from 'vitest';
import { fromHex, toHex } from '../bytes';
import {
  WalletContractV1R1,
  WalletContractV1R2,
  WalletContractV1R3,
  WalletContractV2R1,
  WalletContractV2R2,
  WalletContractV3R1,
  WalletContractV3R2,
  WalletContractV4,
} from './classic';
import { type WalletCode, walletCode } from './codes';
import { contractFromPublicKey } from './contractFromPublicKey';
import { WalletContractV5Beta } from './v5beta/WalletContractV5Beta';
import { WalletContractV5R1 } from './v5r1/WalletContractV5R1';
import { WalletVersions } from './versions';

/**
 * Thirty-two bytes, the length that the wallet constructor demands. Another key would invalidate
 * the expected addresses below, but not the code hashes.
 */
const publicKey = fromHex('f6c450a16bb1c514e22f1977e390a3025599aa1e7b00068a6aacf2119484c1bd');

test.each<[WalletCode, string]>([
  ['v1R1', 'a0cfc2c48aee16a271f2cfc0b7382d81756cecb1017d077faaab3bb602f6868c'],
  ['v1R2', 'd4902fcc9fad74698fa8e353220a68da0dcf72e32bcb2eb9ee04217c17d3062c'],
  ['v1R3', '587cc789eff1c84f46ec3797e45fc809a14ff5ae24f1e0c7a6a99cc9dc9061ff'],
  ['v2R1', '5c9a5e68c108e18721a07c42f9956bfb39ad77ec6d624b60c576ec88eee65329'],
  ['v2R2', 'fe9530d3243853083ef2ef0b4c2908c0abf6fa1c31ea243aacaa5bf8c7d753f1'],
  ['v3R1', 'b61041a58a7980b946e8fb9e198e3c904d24799ffa36574ea4251c41a566f581'],
  ['v3R2', '84dafa449f98a6987789ba232358072bc0f76dc4524002a5d0918b9a75d2d599'],
  ['v4R2', 'feb5ff6820e2ff0d9483e7e0d62c817d846789fb4ae580c878866d959dabd5c0'],
  ['v5R1', '20834b7b72b112147e1b2fb457b84e74d1a30f04f737d4f62a668e9552d2b72f'],
  ['v5Beta', 'f3d7ca53493deedac28b381986a849403cbac3d2c584779af081065af0ac4b93'],
])('the code of %s is the published one', (name, hash) => {
  // Hashing the cell covers its whole tree, since the hash of a cell includes those of its
  // references.
  expect(toHex(walletCode(name).hash())).toBe(hash);
});

test.each([
  [WalletContractV1R1, 'EQC7YcHsUCbCrPFNDSU0wUtT20zY5Q7aUZv7YuvswZwksqDX'],
  [WalletContractV1R2, 'EQAUcQcxVxSr62YsjzrrKfYXKhJXheic2V7yqO08EVOIc32b'],
  [WalletContractV1R3, 'EQCBmUCQw5n5Be0JEbci6qHYe30HmduolDbOg4PEoHptbZQM'],
  [WalletContractV2R1, 'EQAXp-LpSsNJpf96CpR3WCR_VhIJmD0kpMvgBWk8LwEcgPst'],
  [WalletContractV2R2, 'EQCvTiSxEY8sfQy7Ggi_L6E8xcUIHso9_RBppmWuqhGp-DZb'],
  [WalletContractV3R1, 'EQC3uSXD0pvNY0lnw28J0k3YdobSHyozu91GS4wPQd-xeRBF'],
  [WalletContractV3R2, 'EQDbuMbjSKj1IkoMU-whUDd5v2Om4G6tVwrwBxlrBmBtqwBO'],
  [WalletContractV4, 'EQAYZ-rchbaHK4IUkCvcyl3V8spcAnO8IBRCNvS3are-CeFV'],
  [WalletContractV5R1, 'EQDSLOFVamNZzdy4LulclcCBEFkRReZ7WscBCLAw3Pg53kAk'],
  [WalletContractV5Beta, 'EQAAYoJ6lNAx4h2TXNumsN_H9laSDJ3bqxMmfHRLGaANTnJc'],
])('%o has the address that other programs compute', (Wallet, address) => {
  // No wallet id is given, so the expected addresses also pin the defaults.
  const wallet = Wallet.create({ workchain: 0, publicKey });
  expect(wallet).toBeInstanceOf(Wallet);
  expect(wallet.address.toString()).toBe(address);
});

test('an account version chooses the contract, and V5R1 differs between networks', () => {
  const address = (version?: WalletVersions, isTestnet?: boolean) =>
    contractFromPublicKey(publicKey, version, isTestnet).address.toString({ testOnly: isTestnet });
  // Without a version the result is the address listed for WalletContractV4 above.
  expect(address()).toBe('EQAYZ-rchbaHK4IUkCvcyl3V8spcAnO8IBRCNvS3are-CeFV');
  expect(address(WalletVersions.v5R1)).toBe('EQDSLOFVamNZzdy4LulclcCBEFkRReZ7WscBCLAw3Pg53kAk');
  // More than the prefix differs from the line above. The test-only flag turns EQ into kQ, while
  // the rest changes because the network is part of the V5R1 wallet id and so of the hashed data.
  expect(address(WalletVersions.v5R1, true)).toBe('kQC2w3H-ofk4DSeQynfr5fUiDdiVjxYoi8PGzW9Zd7X-s2Do');
});

test('wallet ids follow the workchain unless given', () => {
  // The default id is 698983191 plus the workchain, so -1 gives 698983190.
  expect(WalletContractV4.create({ workchain: -1, publicKey }).walletId).toBe(698983190);
  // Zero is a valid id. A default chosen by truthiness instead of absence would replace it and
  // change the address.
  expect(WalletContractV4.create({ workchain: 0, publicKey, walletId: 0 }).walletId).toBe(0);
  const context = { workchain: -1, walletVersion: 'v5r1', subwalletNumber: 0 } as const;
  const masterchain = WalletContractV5R1.create({ publicKey, walletId: { context } });
  // No workchain is passed beside the context, so the one in the context decides where the wallet
  // lives.
  expect(masterchain.address.workChain).toBe(-1);
  // The global id of the main network, used when none is given.
  expect(masterchain.walletId.networkGlobalId).toBe(-239);
  const asked = WalletContractV5R1.create({ workchain: -1, publicKey });
  // The other way round does not hold: a workchain passed alone places the address in -1, while
  // the context of the wallet id keeps its default of 0. The address depends on both, so changing
  // this default would move such wallets.
  expect([asked.address.workChain, asked.walletId.context]).toEqual([-1, { ...context, workchain: 0 }]);
});
