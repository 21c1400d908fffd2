/*
 * Checks who the other party of a transfer has to be for each listed operation to be shown, once
 * for outgoing and once for incoming transfers. The table names the expected parties by direction,
 * and the body finds the same lists by passing each party's facts through `mayNameService`. It
 * does so with and without tokens.
 */
import { expect, test } from 'vitest';
import { mayNameService } from './mayNameService';

/**
 * An own account and a pool are contracts too, which is why 'known.cashback' expects both beside
 * the plain contract.
 */
const parties = {
  person: { isOwnAccount: false, isKnownPool: false, isContract: false },
  contract: { isOwnAccount: false, isKnownPool: false, isContract: true },
  ownAccount: { isOwnAccount: true, isKnownPool: false, isContract: true },
  pool: { isOwnAccount: false, isKnownPool: true, isContract: true },
};
type Party = keyof typeof parties;
const all = Object.keys(parties) as Party[];

test.each<[Parameters<typeof mayNameService>[0], { out: Party[]; in: Party[]; needsTokens?: true }]>([
  ['known.nuvela.accountTopUp', { out: ['ownAccount'], in: ['ownAccount'] }],
  ['known.nuvela.accountJettonTopUp', { out: ['ownAccount'], in: ['ownAccount'] }],
  ['known.nuvela.accountLimitsChange', { out: ['ownAccount'], in: ['ownAccount'] }],
  ['known.deposit', { out: ['pool'], in: ['pool'] }],
  ['known.withdrawAll', { out: ['pool'], in: ['pool'] }],
  ['known.depositOk', { out: [], in: ['pool'] }],
  ['known.withdrawCompleted', { out: [], in: ['pool'] }],
  ['known.cashback', { out: [], in: ['contract', 'ownAccount', 'pool'] }],
  ['known.tokenReceived', { out: [], in: all, needsTokens: true }],
  ['common.airdrop', { out: [], in: all, needsTokens: true }],
  ['tx.tokenTransfer', { out: all, in: all, needsTokens: true }],
])('"%s": %j', (res, { needsTokens = false, ...named }) => {
  // The lists keep the order of the keys in `parties`, and `toEqual` compares by position, so a
  // row of the table has to name its parties in that order.
  const namedWith = (hasTokens: boolean) => {
    const those = (isOutgoing: boolean) =>
      all.filter((party) => mayNameService(res, { isOutgoing, hasTokens, ...parties[party] }));
    return { out: those(true), in: those(false) };
  };
  expect(namedWith(true)).toEqual(named);
  // Without tokens, an operation marked `needsTokens` is left with nobody; for the others tokens
  // must make no difference.
  expect(namedWith(false)).toEqual(needsTokens ? { out: [], in: [] } : named);
});
