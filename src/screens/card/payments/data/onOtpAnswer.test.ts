/*
 * Runs onOtpAnswer against a stubbed fetch and the app's real query cache, and checks both the
 * outcome it returns and what it leaves in the cached request. Stub and cache are shared by the
 * tests, so both are reset after each.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { onOtpAnswer } from './onOtpAnswer';

const { otp } = queries.nuvela('mine');

afterEach(() => {
  queryClient.clear();
  vi.unstubAllGlobals();
});

const answer = { id: 'held', token: 'token', isTestnet: false, address: 'mine' };
const refusal = (error: string) => ({ ok: false, error });

// The confirm call fails with 503, so the second read decides: CONFIRMED after an accept is taken,
// but the same status after a decline is refused.
test.each<[string, accept: boolean, isTaken: boolean]>([
  ['CONFIRMED', true, true],
  ['CONFIRMED', false, false],
  ['REJECTED', false, true],
  ['PENDING', true, false],
])('a reply is lost, and the request reads %s after an "Accept": %s', async (status, accept, isTaken) => {
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('/confirm')
      ? new Response('', { status: 503 })
      : Response.json({ ok: true, data: { txnId: 'held', type: 'confirmation_request', status } }),
  );
  expect(await onOtpAnswer({ ...answer, accept })).toBe(isTaken ? 'taken' : 'refused');
});

test.each<[string, accept: boolean, status: number, body: unknown, isTaken: boolean]>([
  ['taken', true, 200, { ok: true }, true],
  ['taken before', true, 200, refusal('already_confirmed'), true],
  ['taken before', false, 200, refusal('already_rejected'), true],
  ['too late', true, 200, refusal('already_rejected'), false],
  ['too late', false, 200, refusal('already_confirmed'), false],
  ['refused', true, 200, refusal('novel'), false],
  ['lost', true, 503, '', false],
  ["a sign-in page's", true, 200, '<html>', false],
])('an answer that is %s (%s, %i, %j)', async (_, accept, status, body, isTaken) => {
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(body), { status }));
  // The cache update only changes a request that is already there, so one is put in first.
  queryClient.setQueryData(otp, { txnId: 'held', status: 'PENDING' });
  expect(await onOtpAnswer({ ...answer, accept })).toBe(isTaken ? 'taken' : 'refused');
  expect(queryClient.getQueryData(otp)).toMatchObject({
    status: isTaken ? (accept ? 'CONFIRMED' : 'REJECTED') : 'PENDING',
  });
  // onOtpAnswer doesn't wait for the refresh, yet the mark is set by the time it returns.
  expect(queryClient.getQueryState(otp)?.isInvalidated).toBe(true);

  // Another payment has come meanwhile.
  queryClient.setQueryData(otp, { txnId: 'next', status: 'PENDING' });
  // The answer is still for 'held', so even a taken one must leave 'next' pending.
  await onOtpAnswer({ ...answer, accept });
  expect(queryClient.getQueryData(otp)).toMatchObject({ status: 'PENDING' });
});

test('without a connection an answer has reached nobody', async () => {
  // A rejected fetch brings no status at all, unlike the 503 above, which ends as 'refused'.
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Network request failed')));
  expect(await onOtpAnswer({ ...answer, accept: true })).toBe('unreachable');
});
