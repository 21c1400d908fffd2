import { afterEach, expect, test, vi } from 'vitest';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { onOtpAnswer } from './onOtpAnswer';

const { otp } = queries.nuvela('mine');

afterEach(() => {
  queryClient.clear();
  vi.unstubAllGlobals();
});

test.each([
  ['taken', { ok: true }, 'CONFIRMED'],
  ['refused', { ok: false, error: 'expired' }, 'PENDING'],
])('an answer that is %s counts before the request has been read again', async (_, body, status) => {
  vi.stubGlobal('fetch', async () => ({ status: 200, text: async () => JSON.stringify(body) }));
  queryClient.setQueryData(otp, { txnId: 'held', status: 'PENDING' });
  const answer = { accept: true, token: 'token', isTestnet: false, address: 'mine' };
  await onOtpAnswer({ ...answer, id: 'held' });
  expect(queryClient.getQueryData(otp)).toMatchObject({ status });

  // Another payment has come meanwhile.
  queryClient.setQueryData(otp, { txnId: 'next', status: 'PENDING' });
  await onOtpAnswer({ ...answer, id: 'held' });
  expect(queryClient.getQueryData(otp)).toMatchObject({ status: 'PENDING' });
});
