import { afterEach, expect, test, vi } from 'vitest';
import { createPayment } from './createPayment';

afterEach(() => vi.useRealTimers());

test('a caller hears yes of a payment that goes through late, while its screen is still open', async () => {
  vi.useFakeTimers();
  const callback = vi.fn();
  const payment = createPayment({ callback }, { leave: () => payment.close(), onFailure: vi.fn() });
  const { promise: final, resolve: land } = Promise.withResolvers<{ status: string }>();
  await payment.attempt(async ({ onPost }) => {
    await onPost();
    return { outcome: { status: 'notSent', final }, result: 'the message', patience: 300_000 };
  });
  await vi.advanceTimersByTimeAsync(400_000);
  land({ status: 'sent' });
  await vi.advanceTimersByTimeAsync(0);
  payment.close();
  expect(callback.mock.calls).toEqual([[true, 'the message']]);
});
