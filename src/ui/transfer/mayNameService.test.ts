import { expect, test } from 'vitest';
import { mayNameService } from './mayNameService';

const stranger = { isOwnAccount: false, isKnownPool: false };

test.each([
  ['known.nuvela.accountTopUp', stranger, false],
  ['known.nuvela.accountTopUp', { ...stranger, kind: 'wallet' }, false],
  ['known.nuvela.accountTopUp', { ...stranger, isKnownPool: true }, false],
  ['known.nuvela.accountTopUp', { ...stranger, isOwnAccount: true }, true],
  ['known.nuvela.accountLimitsChange', { ...stranger, kind: 'card' }, true],
  ['known.nuvela.accountJettonTopUp', { ...stranger, kind: 'jetton-card' }, true],
  ['known.withdrawAll', { ...stranger, kind: 'card', isOwnAccount: true }, false],
  ['known.withdrawAll', { ...stranger, isKnownPool: true }, true],
  ['known.deposit', stranger, false],
  ['tx.tokenTransfer', stranger, true],
] as const)('"%s" of %j: %s', (res, party, may) => expect(mayNameService(res, party)).toBe(may));
