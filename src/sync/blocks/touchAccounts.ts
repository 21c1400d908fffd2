import type { Query, QueryKey } from '@tanstack/react-query';
import { mark, queryClient, touch } from '../cache/queryClient';
import type { HintsFull } from '../jettons/hintsFull';

const LONGEST_STEP_MS = 5000;

/** Has every cached answer that depends on these accounts read again. They are named as query keys name them. */
export function onAccountsTouched(touched: ReadonlySet<unknown>): void {
  for (const query of queryClient.getQueryCache().getAll() as Query[]) {
    if (dependsOn(query.queryKey, query.state.data, touched)) touch(query);
  }
}

/** Runs for every cached answer at every block, so it compares and looks up, no more. */
export function dependsOn(key: QueryKey, data: unknown, touched: ReadonlySet<unknown>): boolean {
  const [family, kind, third, fourth, fifth, sixth] = key;
  switch (family) {
    case 'account':
      return touched.has(kind);
    case 'transactions':
      if (kind === 'v2') return touched.has(third === 'nuvela' ? fourth : third);
      return kind === 'v3' && touched.has(third);
    case 'staking':
      if (kind !== 'member') return false;
      if (third !== 'liquid') return touched.has(fourth);
      return touched.has(fifth) || (fourth === 'usde' && touched.has(sixth));
    case 'jettons':
      return kind === 'address' && sixth === 'transactions' && touched.has(third);
    case 'hints':
      return kind === 'full' && lists(data as HintsFull | undefined, touched);
  }
  return false;
}

function lists(hints: HintsFull | undefined, touched: ReadonlySet<unknown>): boolean {
  if (!hints) return false;
  for (const address of touched) {
    if (Object.hasOwn(hints.addressesIndex, address as string)) return true;
  }
  return false;
}

/**
 * Has all account data read again, for when nobody can say what changed: first accounts, then histories, then lists of
 * jettons.
 */
export async function touchAllAccounts(): Promise<void> {
  const steps = accountData();
  // At once, or what the later steps were to read would count as fresh if the app is closed meanwhile.
  for (const query of steps.flat()) mark(query);
  for (const step of steps) {
    const waiting = step.filter(({ state }) => state.isInvalidated && state.fetchStatus === 'idle');
    // A service that doesn't answer must not hold up the others.
    await Promise.race([Promise.all(waiting.map(touch)), new Promise((end) => setTimeout(end, LONGEST_STEP_MS))]);
  }
}

/** As `touchAllAccounts`, but reads nothing before it is shown again. */
export function markAllAccounts(): void {
  for (const query of accountData().flat()) mark(query);
}

const accountData = () =>
  [['account'], ['transactions'], ['hints', 'full']].map(
    (queryKey) => queryClient.getQueryCache().findAll({ queryKey }) as Query[],
  );
