/*
 * Keeps the connection to a Ledger, and the searches that lead to it, in one observable state. The
 * USB search hands its link to `setLedgerConnection`, as a caller does for Bluetooth, and the link
 * is then bound to its drop events. A drop leads to `reconnect`, which passes a new link to the
 * same method or resets the state when its tries run out. The USB search and the reconnection
 * share `opening`: starting one aborts the signal of the last, so both look at their own signal
 * again after waiting.
 */
import type { BackoffClock } from '@/core/calls/backoff';
import { createLedgerClient } from '@/ledger/createLedgerClient';
import type { LedgerClient } from '@/ledger/LedgerClient.types';
import type { BleDescriptor, LedgerLink, LedgerPort, Stop } from '@/platform/ledgerLink.types';
import { observable } from '@/ui/feedback/observable';
import {
  type BleSearchAction,
  type BleSearchState,
  type BluetoothUser,
  bleSearchStateReducer,
  runBleSearch,
} from './bleSearch';

/**
 * The pause follows the last try too, so a search that gets no answer fails after 5 × (20,000 +
 * 200) = 101,000 ms.
 */
const USB_TRIES = 5;
const USB_OPENING_MS = 20_000;
const USB_PAUSE_MS = 200;
const RECONNECTIONS = { ble: 2, hid: 1 };
const REOPENING_MS = 10_000;
const REOPENING_PAUSE_MS = 1000;

export type LedgerConnection =
  | { type: 'ble'; transport: LedgerLink; device: BleDescriptor }
  | { type: 'hid'; transport: LedgerLink; device?: undefined };

export interface ConnectionState {
  /** It stays while a lost link is opened again. */
  ledgerConnection?: LedgerConnection;
  /** Talks to the TON app of the connected device. Each link has its own. */
  tonTransport?: LedgerClient;
  bleSearchState: BleSearchState;
  isReconnectLedger: boolean;
}

export const disconnected: ConnectionState = { bleSearchState: undefined, isReconnectLedger: false };

interface ConnectionHost {
  port: LedgerPort;
  clock: Pick<BackoffClock, 'wait'>;
  user: BluetoothUser;
}

type Open = (signal: AbortSignal) => Promise<LedgerLink>;

/** The life of the connection to a device: the searches, the link, and its return after a drop. */
export function createConnection({ port, clock, user }: ConnectionHost) {
  const state = observable(disconnected);
  const update = (change: Partial<ConnectionState>) => state.set({ ...state.get(), ...change });
  /** Ends the USB search or the reconnection that is under way. There is one at a time. */
  let opening = new AbortController();
  let stopSearch: Stop | undefined;
  let unbind: Stop | undefined;

  function dispatch(action: BleSearchAction): void {
    const bleSearchState = bleSearchStateReducer(state.get().bleSearchState, action);
    if (bleSearchState !== state.get().bleSearchState) update({ bleSearchState });
  }

  function beginOpening(): AbortSignal {
    opening.abort();
    opening = new AbortController();
    return opening.signal;
  }

  function setLedgerConnection(connection: LedgerConnection | undefined): void {
    // A reconnection or USB search still under way has to end first, or its late link would
    // replace this one.
    opening.abort();
    unbind?.();
    if (connection) bind(connection);
    const client = connection && { tonTransport: createLedgerClient((bytes) => connection.transport.exchange(bytes)) };
    update({ ledgerConnection: connection, ...client, isReconnectLedger: false });
  }

  function bind(connection: LedgerConnection): void {
    const { type, transport } = connection;
    const onLost = () => void reconnect(connection);
    const stopLink = transport.onDrop(onLost);
    const stopUsb = type === 'hid' ? port.watchUsb((event) => event === 'remove' && onLost()) : undefined;
    // Clearing itself first makes a second call impossible, and unsubscribing before `close` keeps
    // a drop raised by the closing from counting as a loss.
    unbind = () => {
      unbind = undefined;
      stopLink();
      stopUsb?.();
      transport.close();
    };
  }

  async function reconnect(lost: LedgerConnection): Promise<void> {
    // One drop may raise several events. Nobody hears the others now.
    unbind?.();
    const signal = beginOpening();
    update({ isReconnectLedger: true });
    // For USB one try is a whole `searchUsb`. Quick failures are repeated within it, but
    // `REOPENING_MS` ends it after 10,000 ms, before a silent opening could reach its own limit of
    // 20,000.
    const open: Open = lost.type === 'ble' ? () => port.openBle(lost.device.id) : searchUsb;
    const limits = { tries: RECONNECTIONS[lost.type], ms: REOPENING_MS, pause: REOPENING_PAUSE_MS };
    const transport = await keepOpening(open, limits, signal);
    // After an abort the state belongs to whoever caused it, a reset or a newer connection, so a
    // link that still came through is only closed.
    if (signal.aborted) transport?.close();
    else if (transport) setLedgerConnection({ ...lost, transport });
    else reset();
  }

  async function searchUsb(signal: AbortSignal): Promise<LedgerLink> {
    const limits = { tries: USB_TRIES, ms: USB_OPENING_MS, pause: USB_PAUSE_MS };
    const link = await keepOpening((ownSignal) => port.openUsb(ownSignal), limits, signal);
    if (!link) throw new Error('Failed to create HID transport');
    return link;
  }

  async function keepOpening(open: Open, limits: { tries: number; ms: number; pause: number }, signal: AbortSignal) {
    for (let tries = 0; tries < limits.tries && !signal.aborted; tries++) {
      const link = await openWithin(open, limits.ms, signal);
      if (link) return link;
      if (!signal.aborted) await clock.wait(limits.pause, signal);
    }
    return undefined;
  }

  /** Undefined after a failure, when the time is up, and when `signal` aborts. A link that opens later is closed. */
  function openWithin(open: Open, ms: number, signal: AbortSignal): Promise<LedgerLink | undefined> {
    const own = new AbortController();
    return new Promise((resolve) => {
      const end = (link?: LedgerLink) => {
        // `own` is aborted by whichever comes first: the link, a failure, the time limit or the
        // outer signal. A link that arrives after that has no taker and is closed here.
        if (own.signal.aborted) return link?.close();
        signal.removeEventListener('abort', giveUp);
        // Passes the end on to the time limit and to the opening, which both hold this signal.
        // That is how a nested `searchUsb` stops trying.
        own.abort();
        resolve(link);
      };
      const giveUp = () => end();
      signal.addEventListener('abort', giveUp);
      void clock.wait(ms, own.signal).then(giveUp);
      open(own.signal).then(end, giveUp);
    });
  }

  function reset(): void {
    opening.abort();
    stopSearch?.();
    unbind?.();
    state.set(disconnected);
  }

  return {
    state,
    setLedgerConnection,
    reset,

    async startHIDSearch(): Promise<void> {
      const signal = beginOpening();
      const transport = await searchUsb(signal);
      // The signal can still abort between the arrival of the link and this line, and the link
      // would then stay open without an owner.
      if (signal.aborted) transport.close();
      else setLedgerConnection({ type: 'hid', transport });
    },

    startBleSearch(): void {
      stopSearch?.();
      // Switching the adapter off ends more than the search: the reset also closes the link in use
      // and clears the state.
      const onPoweredOff = () => {
        user.onPoweredOff();
        reset();
      };
      stopSearch = runBleSearch(port, { ...user, onPoweredOff }, dispatch);
    },

    /** The user has found what they were looking for. */
    completeSearch(): void {
      if (state.get().bleSearchState?.type === 'ongoing') dispatch({ type: 'complete' });
    },
  };
}
