/*
 * Drives `createPayment` with invented attempts whose final outcome the test settles by hand, and
 * checks when the caller gets its answer and when a second payment is held back. Fake timers show
 * that waiting alone decides nothing.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { dialogs } from '@/ui/feedback/dialogs';
import { type Attempt, createPayment } from './createPayment';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** One attempt was refused, and may still land. */
async function refused() {
  const callback = vi.fn();
  const payment = createPayment({ callback }, { leave: () => payment.close(), onFailure: vi.fn() });
  const { promise: final, resolve: end } = Promise.withResolvers<{ status: string }>();
  await payment.attempt(async ({ onPost }) => {
    // Counts the payment as out. From then on closing the screen can't answer no until `final` has
    // settled.
    await onPost();
    return { outcome: { status: 'notSent', final }, result: 'the message' };
  });
  return { payment, callback, end };
}

test.each([
  ['sent', [true, 'the message']],
  ['notSent', [false, null]],
])('whoever closes the screen after a refusal leaves the answer to the chain: %s', async (status, answer) => {
  const { payment, callback, end } = await refused();
  payment.close();
  await vi.advanceTimersByTimeAsync(1000);
  // One transfer is still out, so neither answer is certain yet.
  expect(callback).not.toHaveBeenCalled();
  end({ status });
  await vi.advanceTimersByTimeAsync(0);
  // Comparing the whole list of calls also proves that there was just one answer.
  expect(callback.mock.calls).toEqual([answer]);
});

test('a caller hears yes of a payment that goes through late, while its screen is still open', async () => {
  const { payment, callback, end } = await refused();
  await vi.advanceTimersByTimeAsync(400_000);
  end({ status: 'sent' });
  await vi.advanceTimersByTimeAsync(0);
  // The late success has already made the payment leave, which closes it; closing once more must
  // not add a no after the yes.
  payment.close();
  expect(callback.mock.calls).toEqual([[true, 'the message']]);
});

test('over the screen of a payment that is out, the next one is refused until the user has read what became of it', async () => {
  // `leave` is a bare mock here, so a payment that was sent stays registered as on screen until it
  // is closed or a refusal has told of it.
  const pay = (outcome: { status: string; final?: Promise<{ status: string }> }) => {
    const onFailure = vi.fn();
    const payment = createPayment({ callback: vi.fn() }, { leave: vi.fn(), onFailure });
    const send = vi.fn(async ({ onPost }: Attempt) => {
      await onPost();
      return { outcome, result: '' };
    });
    return { ...payment, send, press: () => payment.attempt(send) };
  };
  const { promise: final, resolve: end } = Promise.withResolvers<{ status: string }>();
  const first = pay({ status: 'unknown', final });
  const over = pay({ status: 'sent' });
  await first.press();
  await over.press();
  end({ status: 'sent' });
  await vi.advanceTimersByTimeAsync(0);
  // The first payment is now known to be sent, so this press is refused for another reason. That
  // refusal also strikes the first one off, which clears the way for the next press.
  await over.press();
  expect(over.send).not.toHaveBeenCalled();
  expect(dialogs.get().map(({ label }) => label)).toEqual([
    'An earlier transfer is not confirmed yet',
    'This one was not sent',
  ]);
  await over.press();
  expect(over.send).toHaveBeenCalledOnce();
  // The register of payments on screen belongs to the module, so what stayed in it would hold back
  // payments of later tests.
  for (const { close } of [first, over]) close();
});
