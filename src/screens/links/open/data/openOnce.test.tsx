/*
 * Runs openOnce over a made-up stack of screens and compares the outcome with the expected one.
 * The fake navigation keeps the stack in a variable, so closing a screen changes what the action
 * sees afterwards. The outcome is an untouched empty list, the error text, or the names of the
 * screens left, followed by 'new'.
 */
import { expect, test } from 'vitest';
import type { LinkContext } from '@/navigation/links/linkContext';
import type { BaseNavigation } from '@/navigation/navigate';
import { TypedNavigation } from '@/navigation/typedNavigation';
import { openOnce } from './openOnce';

const ignored: string[] = [];
const refused = ['An earlier transfer is not confirmed yet'];

/** A star marks the screens that the link has opened. */
test.each([
  ['Home', ['Home', 'new']],
  ['Home SimpleTransfer*', ignored],
  ['Home SimpleTransfer* Transfer*', ignored],
  ['LedgerApp LedgerSignTransfer*', ignored],
  ['Home SimpleTransfer* Transfer* Alert', ignored],
  ['Home SimpleTransfer* SimpleTransfer', ['Home', 'SimpleTransfer', 'new']],
  ['Home SimpleTransfer* Transfer', ['Home', 'Transfer', 'new']],
  ['Home SimpleTransfer* Assets Security', ['Home', 'Security', 'new']],
  ['Home SimpleTransfer* Alert', ['Home', 'new']],
  ['Home SimpleTransfer Assets SimpleTransfer* AddressBook', ['Home', 'SimpleTransfer', 'Assets', 'new']],
  ['Home SimpleTransfer* Transfer* SimpleTransfer', refused],
  ['Home SimpleTransfer* Transfer* SimpleTransfer Assets', refused],
  ['Home SolanaTransfer* Security', refused],
  ['LedgerApp LedgerSignTransfer* LedgerSimpleTransfer', refused],
])('over "%s" a second tap leads to %j', async (stack, expected) => {
  const link = 'solana:bill';
  // "Home SimpleTransfer*" becomes routes with keys "0" and "1", and only the second carries the
  // link in its params, which is what openOnce compares.
  let routes = stack.split(' ').map((name, index) => ({
    key: `${index}`,
    name: name.replace('*', ''),
    params: name.endsWith('*') ? { link } : undefined,
  }));
  let shown = ignored;
  const base = {
    getParent: () => undefined,
    getState: () => ({ routes }),
    isFocused: () => false,
    dispatch: ({ payload }: { payload: { routes: typeof routes } }) => {
      routes = payload.routes;
    },
  };
  const context = {
    link,
    navigation: new TypedNavigation(base as unknown as BaseNavigation),
    toaster: { show: ({ message }: { message: string }) => (shown = [message]) },
  } as unknown as LinkContext;
  // The names are read when the action runs, after the closing. "Home SimpleTransfer* Assets
  // Security" loses the form and the helper above it, which leaves Home, Security and new.
  await openOnce(() => (shown = [...routes.map(({ name }) => name), 'new']))(null, context);
  expect(shown).toEqual(expected);
});
