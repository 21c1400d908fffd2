/*
 * Runs the generated script as a page would and compares the state that it leaves on `window`, so
 * the cases don't depend on how the script is written.
 */
import { expect, it } from 'vitest';
import { initialStateScript } from './initialState';

type Given = Parameters<typeof initialStateScript>;

function stateOf(...given: Given): unknown {
  const window: { initialState?: unknown } = {};
  // The parameter named `window` shadows any global one, so each case starts from an empty object.
  new Function('window', initialStateScript(...given))(window);
  return window.initialState;
}

/**
 * Characters that could end a script or a string literal early. They must come back unchanged.
 */
const accounts = [{ name: '</script>\u2028"; alert(1); "' }] as never;
const kycStatus = { completed: false };

// The strict comparison also tells an absent key from an undefined one.
it.each<[...Given, state: object]>([
  [null, 't', undefined, {}],
  [null, null, { type: 'public', accounts }, {}],
  [
    { state: 'ok', kycStatus, suspended: true },
    't',
    { type: 'private', accounts, prepaidCards: [] },
    {
      user: { status: { state: 'ok', kycStatus: null, suspended: true }, token: 't' },
      accountsList: accounts,
      prepaidCards: [],
    },
  ],
  [
    { state: 'need-kyc', kycStatus },
    null,
    undefined,
    { user: { status: { state: 'need-kyc', kycStatus, suspended: false }, token: null } },
  ],
])('status %j, token %j and list %j', (status, token, list, state) =>
  expect(stateOf(status, token, list)).toStrictEqual(state),
);
