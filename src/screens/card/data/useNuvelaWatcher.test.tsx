/*
 * Runs the watcher and the payments hook together against fake sockets, a fake service and a fake
 * clock. Before each test one wallet is given a token, the hooks are mounted and the requests made
 * by mounting are forgotten. The tests then act through `after`, which also moves the clock, and
 * look at which sockets are open and which paths were asked for. `sockets`, `asked` and `payment`
 * are shared with the stubs, so a test can change the service's answer midway.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getAppState } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { networkAtom } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { deleteNuvelaToken, setNuvelaToken } from '@/sync/card/nuvelaToken';
import { freshDevice, mine, other } from '@/testing/connectRig';
import { FakeSocket } from '@/testing/fakeSockets';
import { useNuvelaOtp } from '../payments/data/useNuvelaOtp';
import { useNuvelaWatcher } from './useNuvelaWatcher';

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <Provider store={rootStore()}>{children}</Provider>
  </QueryClientProvider>
);

const [STATUS, LIST, PAYMENT] = ['/account/state', '/v2/account/list', '/v2/user/otp/requests'];
/**
 * In order of creation, closed ones included, so a new index stands for a new attempt to connect.
 */
let sockets: FakeSocket[];
let asked: string[];
/** Of the service, as to payments. Null while it fails. */
let payment: object | null;

/**
 * The default of 10 ms outlasts the 1 ms that the fake service takes, so a request set off by the
 * action is answered before the step ends.
 */
const after = (action: () => unknown, milliseconds = 10) =>
  act(async () => {
    action();
    await vi.advanceTimersByTimeAsync(milliseconds);
  });
const pass = (milliseconds: number) => after(() => {}, milliseconds);

async function comeBack(): Promise<void> {
  for (const visibility of ['hidden', 'visible'] as const) {
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility);
    await after(() => document.dispatchEvent(new Event('visibilitychange')));
  }
}

/** Of each socket that is open: its port, and the token that it names. */
const connected = () =>
  sockets
    .filter(({ isClosed }) => !isClosed)
    .map((socket) => {
      // Accepting comes first, since the token is sent only once the socket opens. A call to
      // `connected` therefore changes the sockets as well as listing them.
      socket.accept();
      return `${new URL(socket.url).port} ${JSON.parse(socket.sent.at(-1) as string).token}`;
    });

beforeEach(async () => {
  await freshDevice();
  vi.useFakeTimers();
  sockets = [];
  asked = [];
  payment = { ok: true };
  vi.stubGlobal('fetch', async (url: string) => {
    const { pathname } = new URL(url);
    asked.push(pathname);
    // One body serves the status and the list alike. Inside this stub the name hides the imported
    // wallet.
    const other = { ok: true, state: { state: 'ok' }, list: [], prepaidCards: [], accounts: [] };
    const answer = pathname === PAYMENT ? payment : other;
    // The body is fixed when the request is made, though it arrives later. A change of `payment`
    // in between doesn't reach a request under way.
    const body = JSON.stringify(answer);
    return { status: answer ? 200 : 503, text: () => new Promise((resolve) => setTimeout(resolve, 1, body)) };
  });
  vi.stubGlobal(
    'WebSocket',
    class extends FakeSocket {
      constructor(url: string) {
        super(url);
        sockets.push(this);
      }
    },
  );
  setNuvelaToken(`${mine}`, 'mine');
  queryClient.setQueryData(queries.nuvela(`${mine}`).status, { state: 'ok' });
  renderHook(() => [useNuvelaWatcher(), useNuvelaOtp(mine)], { wrapper });
  await pass(10);
  asked = [];
});
// Unmounting comes first, so that the watcher stops its socket and timers while the fake clock and
// the stubs are still in place.
afterEach(() => {
  cleanup();
  queryClient.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a socket that closes opens again after ten seconds, unless it is stopped meanwhile', async () => {
  expect(sockets[0]!.url).toBe('ws://127.0.0.1:4414/v2/updates');
  // One millisecond short of the ten seconds, so the single one that follows must bring the second
  // socket.
  await after(() => sockets[0]!.close(), 9999);
  expect(connected()).toEqual([]);
  await pass(1);
  expect(connected()).toEqual(['4414 mine']);
  expect(sockets[1]!.sent).toEqual(['{"type":"connect","token":"mine"}']);

  await after(() => sockets[1]!.close(), 5000);
  // The token goes five seconds into the wait. A minute later there are still two sockets, so the
  // pending attempt ended with the watch.
  await after(() => deleteNuvelaToken(`${mine}`));
  await pass(60_000);
  expect(sockets).toHaveLength(2);
});

test('no socket outlives its token, wallet or network', async () => {
  await after(() => setNuvelaToken(`${mine}`, 'renewed'));
  expect(connected()).toEqual(['4414 renewed']);
  await after(() => rootStore().set(appStateAtom, { ...getAppState(), selected: 1 }));
  expect(connected()).toEqual([]);
  await after(() => setNuvelaToken(`${other}`, 'other'));
  expect(connected()).toEqual(['4414 other']);
  // The test network has its own form of the address, and the token is stored under that form
  // before the switch, ready for the watcher to find.
  setNuvelaToken(other.toString({ testOnly: true }), 'trial');
  await after(() => rootStore().set(networkAtom, { isTestnet: true }));
  expect(connected()).toEqual(['4415 trial']);
  cleanup();
  expect(connected()).toEqual([]);
});

test('each event has just its answers read, fresh as they are', async () => {
  // The paths stand in the order of the requests. The last type is also the name of a property
  // that plain objects inherit, and must count as unknown like any other.
  const reads: [event: object | string, paths: string[]][] = [
    ['no JSON', []],
    ['null', []],
    [{ type: 'connected' }, [LIST, PAYMENT]],
    [{ type: 'accounts_changed' }, [LIST]],
    [{ type: 'balance_change' }, [LIST]],
    [{ type: 'limits_change' }, [LIST]],
    [{ type: 'prepaid_transaction' }, [LIST]],
    [{ type: 'state_change' }, [STATUS]],
    [{ type: 'error', message: 'invalid_token' }, [STATUS]],
    [{ type: 'error', message: 'busy' }, []],
    [{ type: 'inapp_otp' }, [PAYMENT]],
    [{ type: 'inapp_otp_confirmation' }, [PAYMENT]],
    [{ type: 'constructor' }, []],
  ];
  for (const [event, paths] of reads) {
    await after(() => sockets[0]!.deliver(typeof event === 'string' ? event : JSON.stringify(event)));
    // Taking the paths out empties the record for the next event. The event is compared with
    // itself so that a failure shows which one it was.
    expect([event, asked.splice(0)]).toEqual([event, paths]);
  }
});

test('while no payment is named the service is asked once a minute, and at once when one is held', async () => {
  expect(connected()).toEqual(['4414 mine']);
  payment = { ok: false };
  const { otp } = queries.nuvela(`${mine}`);
  // One read comes at once and nine more at 60 to 540 seconds, which makes ten; the next would be
  // due at 600.
  await after(() => void queryClient.resetQueries({ queryKey: otp }), 599_000);
  expect(asked.filter((path) => path === PAYMENT)).toHaveLength(10);
  // That ends the pause. The next news comes while the service is being asked.
  await after(() => sockets[0]!.deliver('{"type":"connected"}'), 0);
  // The read under way still brings the refusal, so the held payment turns up only if the second
  // event causes a read of its own.
  payment = { ok: true, data: { txnId: 'held', type: 'confirmation_request' } };
  await after(() => sockets[0]!.deliver('{"type":"inapp_otp"}'));
  expect(queryClient.getQueryData(otp)).toMatchObject({ txnId: 'held' });
});

test('each socket that fails has payments read once, also in vain and after returns; while one is open nothing does', async () => {
  const readIn = async (wait: () => Promise<unknown>) => {
    asked = [];
    await wait();
    return asked.filter((path) => path === PAYMENT).length;
  };
  // Ten seconds is just the time to reopen, so each round closes a new socket: six closings, six
  // reads.
  const failSixTimes = async () => {
    for (let attempt = 0; attempt < 6; attempt++) await after(() => sockets.at(-1)!.close(), 10_000);
  };
  expect(await readIn(failSixTimes)).toBe(6);
  payment = null;
  expect(await readIn(failSixTimes)).toBe(6);
  payment = { ok: true };
  for (let returns = 0; returns < 3; returns++) await comeBack();
  expect(await readIn(failSixTimes)).toBe(6);
  // A network may let none through without a word.
  expect(await readIn(() => pass(60_000))).toBe(3);
  // In the minute before, each attempt took ten seconds to be given up and ten more to be made
  // again, so 60 / 20 gave three reads. This call accepts the newest socket, after which no reads
  // are due.
  expect(connected()).toEqual(['4414 mine']);
  expect(await readIn(() => pass(600_000))).toBe(0);
});

test('a return to the app reads the status, and hears at once of a payment that is held', async () => {
  await comeBack();
  expect(asked.splice(0)).toEqual([PAYMENT, STATUS]);
  // The return replaced the first socket by a second, and only the new one is open.
  expect([sockets.length, connected()]).toEqual([2, ['4414 mine']]);
  await after(() => sockets[1]!.deliver('{"type":"connected"}'));
  expect(asked).toEqual([LIST, PAYMENT]);
});
