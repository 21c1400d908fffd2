/*
 * Checks which campaign link reaches the receiver, for reports that come before it is set and
 * after.
 */
import { expect, test, vi } from 'vitest';

/**
 * The launch flag is a boolean here and a text in `paid`, as both must count as a first launch.
 */
const organic = { is_first_launch: true, af_status: 'Organic' };
const paid = { is_first_launch: 'true', af_status: 'Non-organic' };

test.each([
  ['deepLink', { deep_link_value: 'a' }, 'a'],
  ['deepLink', {}, undefined],
  ['installConversion', { ...paid, is_first_launch: false, deep_link_value: 'a' }, undefined],
  ['installConversion', { ...paid, deep_link_value: 'a', af_dp: 'x://b' }, 'a'],
  ['installConversion', { ...paid, af_dp: 'quillon://p/x' }, 'p/x'],
  ['installConversion', { ...paid, af_dp: '/x' }, 'x'],
  ['installConversion', { ...paid, af_dp: '/' }, undefined],
  ['installConversion', { ...organic, af_dp: '/x' }, undefined],
  ['installConversion', { ...organic, deep_link_value: 'a' }, 'a'],
] as const)('%s %j', async (kind, data, expected) => {
  // The link and the receiver live in module variables and are kept for good. Without fresh
  // modules, the first row's 'a' would block the rows after it.
  vi.resetModules();
  const { initAppsFlyer, setAttributionReceiver } = await import('./attribution');
  const { reportAttribution } = await import('@/platform/outside/attribution.web');
  const received: string[] = [];
  initAppsFlyer();
  reportAttribution(kind, data);
  // What came before the receiver waits; of what comes later, nothing follows a first value.
  setAttributionReceiver((value) => received.push(value));
  // Where a row yields no link, 'later' is the first value and gets through. 'last' is dropped in
  // each row, so exactly one value arrives.
  reportAttribution('deepLink', { deep_link_value: 'later' });
  reportAttribution('deepLink', { deep_link_value: 'last' });
  expect(received).toEqual([expected ?? 'later']);
});
