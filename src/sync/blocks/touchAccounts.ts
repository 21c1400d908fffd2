import type { Query } from '@tanstack/react-query';
import { within } from '@/core/calls/within';
import type { Network } from '@/core/network';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { chainKinds } from '../cache/family';
import { about } from '../cache/queries';
import { allAnswers, answersOf, mark, touch, touchOnce } from '../cache/queryClient';

const LONGEST_STEP_MS = 5000;

/** Has every cached answer that depends on these accounts read again. They are named as query keys name them. */
export function onAccountsTouched(touched: ReadonlySet<string>): void {
  for (const query of allAnswers()) if (about(query.queryKey).isChangedBy(touched, query.state.data)) touch(query);
}

/** Has what is known about an account read again, whatever the blocks say. */
export function onAccountTouched(account: Address | string, network: Network): void {
  for (const query of answersOf(addressKey(account, network))) touch(query);
}

/**
 * Has all account data read again, for when nobody can say what changed: first accounts, then histories, then lists of
 * jettons. `sparesFirstReads` leaves out the accounts whose first read has waited for the newest block.
 */
export async function touchAllAccounts(sparesFirstReads = false): Promise<void> {
  const [accounts = [], ...others] = accountData();
  const steps = [accounts.filter(({ state }) => !sparesFirstReads || state.data !== undefined), ...others];
  // At once, or what the later steps were to read would count as fresh if the app is closed meanwhile.
  for (const query of steps.flat()) mark(query);
  await readInSteps(steps, touch);
}

/** As `touchAllAccounts`, for whoever does so regularly. `signal` ends it. */
export async function touchAllAccountsOnce(signal: AbortSignal): Promise<void> {
  const steps = accountData();
  for (const query of steps.flat()) mark(query, true);
  await readInSteps(steps, touchOnce, signal);
}

async function readInSteps(
  steps: Query[][],
  read: (query: Query) => Promise<void>,
  signal?: AbortSignal,
): Promise<void> {
  for (const step of steps) {
    if (signal?.aborted) return;
    const waiting = step.filter(({ state }) => state.isInvalidated && state.fetchStatus === 'idle');
    // A service that doesn't answer must not hold up the others.
    await within(LONGEST_STEP_MS, Promise.all(waiting.map((query) => read(query))));
  }
}

/** As `touchAllAccounts`, but reads nothing before it is shown again. */
export function markAllAccounts(): void {
  for (const query of accountData().flat()) mark(query);
}

const accountData = (): Query[][] =>
  chainKinds.map((kind) => allAnswers().filter(({ queryKey }) => about(queryKey).chain === kind));
