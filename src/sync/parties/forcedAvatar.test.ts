import { expect, test } from 'vitest';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import { OperationType } from '@/ton/messageBody';
import { chooseForcedAvatar } from './forcedAvatar';

const topUp = beginCell().storeUint(OperationType.NuvelaAccountTopUp, 32).storeUint(0, 64);
const limits = beginCell().storeUint(OperationType.NuvelaAccountLimitsChange, 32).storeUint(0, 64);
const cutShort = limits.endCell();

type Evidence = Parameters<typeof chooseForcedAvatar>[0];
const nothing: Evidence = { check: null, isOwnAccount: false, kind: undefined };

test('the first reason decides, and only facts prove', () => {
  let evidence: Evidence = {
    check: { found: true, service: 'changelly' },
    isOwnAccount: true,
    isCashbackOp: true,
    nuvelaOp: 'known.nuvela.accountLimitsChange',
    kind: 'dedust-vault',
    payloadCell: topUp.storeCoins(5).endCell(),
  };
  for (const [takenAway, type, proven] of [
    [{}, 'changelly', true],
    [{ check: { found: true } }, 'nuvela', true],
    [{ isOwnAccount: false }, 'dedust', true],
    [{ kind: 'card' }, 'nuvela', true],
    [{ kind: 'wallet' }, 'cashback', false],
    [{ isCashbackOp: false }, 'nuvela', false],
    [{ nuvelaOp: 'known.nuvela' }, 'nuvela', false],
  ] as const) {
    evidence = { ...evidence, ...takenAway };
    expect(chooseForcedAvatar(evidence), `after ${JSON.stringify(takenAway)}`).toEqual({ type, proven });
  }
  expect(chooseForcedAvatar({ ...evidence, payloadCell: commentBody('top up') })).toBeNull();
});

test('cards are proven by their contract, and a body that lacks its fields decides nothing', () => {
  for (const kind of ['card', 'jetton-card'] as const) {
    expect(chooseForcedAvatar({ ...nothing, kind })).toEqual({ type: 'nuvela', proven: true });
  }
  expect(chooseForcedAvatar({ ...nothing, payloadCell: cutShort })).toBeNull();
  const payloadCell = limits.storeCoins(1).storeCoins(0).storeCoins(0).endCell();
  expect(chooseForcedAvatar({ ...nothing, payloadCell })).toEqual({ type: 'nuvela', proven: false });
});
