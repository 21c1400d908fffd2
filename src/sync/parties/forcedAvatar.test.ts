/*
 * Checks the order in which reasons for a known picture are weighed, by taking the strongest away
 * step by step.
 */
import { expect, test } from 'vitest';
import { chooseForcedAvatar } from './forcedAvatar';

type Evidence = Parameters<typeof chooseForcedAvatar>[0];

test('the first reason decides, and only facts prove', () => {
  let evidence: Evidence = {
    check: { found: true, service: 'changelly' },
    isOwnAccount: true,
    isCashbackOp: true,
    kind: 'dedust-vault',
  };
  for (const [takenAway, type, proven] of [
    [{}, 'changelly', true],
    [{ check: { found: true } }, 'nuvela', true],
    [{ isOwnAccount: false }, 'dedust', false],
    [{ kind: 'wallet' }, 'cashback', false],
  ] as const) {
    // What was taken away stays away, so the order of the rows matters. Once the check has no
    // service, the own account decides; without that, the vault does, and last the operation.
    evidence = { ...evidence, ...takenAway };
    expect(chooseForcedAvatar(evidence), `after ${JSON.stringify(takenAway)}`).toEqual({ type, proven });
  }
  expect(chooseForcedAvatar({ ...evidence, isCashbackOp: false })).toBeNull();
});

// Of the kinds of contract only the vault is a reason by itself; a card counts when the account is
// the user's own.
test.each(['card', 'jetton-card'] as const)("a contract of the kind '%s' may be anybody's", (kind) => {
  expect(chooseForcedAvatar({ check: null, isOwnAccount: false, kind })).toBeNull();
});
