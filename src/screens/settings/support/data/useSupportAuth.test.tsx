/*
 * Checks that the login of the support chat follows the profile, through a refresh, a login that
 * hangs and a logout that fails. `start` renders both hooks on a mocked profile, and its `change`
 * swaps the profile and renders again. What reached the chat is read from the shared
 * `outsideCalls`, which `takeCalls` empties, so a check sees just the calls since the last taking.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { outsideCalls } from '@/platform/outside/calls';
import { supportChat, supportDesk } from '@/platform/outside/supportChat.web';
import { type NuvelaProfile, useNuvelaProfile } from '@/sync/card/useNuvelaProfile';
import { useSupportAuth, useSupportAuthState } from './useSupportAuth';

vi.mock('@/sync/card/useNuvelaProfile');

const anna = { userId: '1', email: 'anna@example.test', phone: '+1', firstName: 'Anna', middleName: '', lastName: 'K' };
const boris = { userId: '2', firstName: 'Boris' };

/**
 * A timer fires after the promise callbacks that are already due, so a chain that waits for
 * nothing else has run to its end.
 */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve)));
const takeCalls = () => outsideCalls.splice(0).map(({ name, args }) => [name, ...args]);

async function start(first: NuvelaProfile | null) {
  vi.mocked(useNuvelaProfile).mockReturnValue(first);
  const hook = renderHook(() => {
    useSupportAuth();
    return useSupportAuthState();
  });
  await settle();
  const change = (profile: NuvelaProfile | null) => {
    vi.mocked(useNuvelaProfile).mockReturnValue(profile);
    hook.rerender();
  };
  return { ...hook, change };
}

// The hooks of the last test go first, and the calls are dropped last, so that none noted on the
// way reaches the next test.
beforeEach(() => {
  cleanup();
  supportDesk.setLoginOutcome('works');
  takeCalls();
});

test('a visitor is signed in until the profile is there, and a refresh of it starts nothing', async () => {
  const { result, change } = await start(null);
  expect(result.current).toBe(true);
  expect(takeCalls()).toEqual([['logout'], ['loginUnidentified']]);

  change(anna);
  // Before the logout has ended.
  expect(result.current).toBe(false);
  await settle();
  const user = { userId: '1', email: anna.email, phone: '+1', name: 'Anna K', languageOverride: 'en' };
  expect(takeCalls()).toEqual([['logout'], ['login', user]]);

  // A new object with the same texts. The effect depends on the texts, so it doesn't run again.
  change({ ...anna });
  await settle();
  expect([result.current, takeCalls()]).toEqual([true, []]);
});

test('while a login waits only the newest input waits behind it, also across a reboot', async () => {
  supportDesk.setLoginOutcome('waits');
  const before = await start(anna);
  before.change(null);
  before.unmount();
  const { result } = await start(boris);
  expect(result.current).toBe(false);
  // Just Anna's login has gone out. The visitor after her was replaced by Boris while waiting, and
  // no 'loginUnidentified' shows up.
  expect(takeCalls().map(([name]) => name)).toEqual(['logout', 'login']);

  // Anna's login ends, and Boris's login waits.
  vi.spyOn(supportChat, 'logout').mockImplementationOnce(async () => supportDesk.setLoginOutcome('waits'));
  supportDesk.setLoginOutcome('works');
  await settle();
  expect([result.current, supportDesk.signedIn()]).toEqual([false, 'Anna K']);

  supportDesk.setLoginOutcome('works');
  await settle();
  expect([result.current, supportDesk.signedIn()]).toEqual([true, 'Boris']);
  // The logout before Boris's login went to the spy, which notes no call, so one 'login' is left.
  expect(takeCalls().map(([name]) => name)).toEqual(['login']);
});

test('after a failed logout nobody is signed in until an input changes', async () => {
  vi.spyOn(supportChat, 'logout').mockRejectedValueOnce(new Error('Offline'));
  const { result, change } = await start(null);
  // The failing spy notes no call either. The empty list shows that no login followed it.
  expect([result.current, takeCalls()]).toEqual([false, []]);
  change(boris);
  await settle();
  expect(result.current).toBe(true);
});
