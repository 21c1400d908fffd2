/*
 * Checks which analytics projects get an event or a user's id, and that opening a project is
 * shared and can be repeated. Most tests read the recorded outside calls; the one about opening
 * puts its own project in place of the real one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { outsideCalls } from '@/platform/outside/calls';
import { settings } from '../settings';
import { MixpanelEvent } from './events';
import { mixpanelIdentify, trackEvent } from './mixpanel';

const { MIXPANEL_PROD, MIXPANEL_SANDBOX, MIXPANEL_NUVELA_PROD, MIXPANEL_NUVELA_STAGE } = settings;
const tokens = (name: string) => outsideCalls.filter((call) => call.name === name).map(({ args }) => args[0]);

beforeEach(() => {
  // Emptied in place, since the recording code and this test hold the same array.
  outsideCalls.length = 0;
});

test.each([
  [undefined, false, [MIXPANEL_PROD]],
  [false, true, [MIXPANEL_PROD, MIXPANEL_NUVELA_PROD]],
  [true, false, [MIXPANEL_SANDBOX]],
  [true, true, [MIXPANEL_SANDBOX, MIXPANEL_NUVELA_STAGE]],
  [false, false, [MIXPANEL_PROD]],
])('testnet %s, card service %s', async (isTestnet, alsoCardService, expected) => {
  await trackEvent(MixpanelEvent.WalletCreate, undefined, isTestnet, alsoCardService);
  expect(tokens('track')).toEqual(expected);
});

test('a project is opened once, and one that does not open is tried again without an error', async () => {
  vi.resetModules();
  const init = vi.fn().mockRejectedValueOnce(new Error('offline'));
  const track = vi.fn();
  // `doMock` affects only later imports, and `./mixpanel` is already loaded above. Hence the reset
  // before it and the dynamic import after it.
  vi.doMock('@/platform/outside/analytics', () => ({ openAnalytics: () => ({ init, track }) }));
  const fresh = await import('./mixpanel');
  vi.doUnmock('@/platform/outside/analytics');
  // Files that run after this one must not get it.
  vi.resetModules();

  const send = () => fresh.trackEvent(MixpanelEvent.AppStart, { isTestnet: false, source: 'none' });
  // Both sends wait for one opening, so `init` runs once. Its failure stops both before `track`,
  // yet neither rejects.
  await Promise.all([send(), send()]);
  expect([init, track].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  // The failed opening was forgotten, so one more `init` makes two in all, and now both events are
  // tracked.
  await Promise.all([send(), send()]);
  expect([init, track].map(({ mock }) => mock.calls.length)).toEqual([2, 2]);
});

test('the user is named in both projects', async () => {
  await mixpanelIdentify('EQ', true);
  expect(tokens('identify')).toEqual([MIXPANEL_SANDBOX, MIXPANEL_NUVELA_STAGE]);
});
