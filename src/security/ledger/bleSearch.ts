/*
 * Runs a Bluetooth search and works out its state. `runBleSearch` asks for permission, then
 * watches the adapter and scans; what the scan reports goes out through `dispatch` as actions, and
 * `bleSearchStateReducer` turns an action into the next state. The two share no data, so the
 * caller has to hold the state and pass it back in with the next action.
 */
import type { BleDescriptor, LedgerPort, Stop } from '@/platform/ledgerLink.types';

export type BleSearchState =
  | { type: 'ongoing'; devices: readonly BleDescriptor[] }
  | { type: 'completed'; success: true; devices: readonly BleDescriptor[] }
  | { type: 'completed'; success: false }
  | { type: 'permissions-failed' }
  | undefined;

export type BleSearchAction =
  { type: 'add'; device: BleDescriptor } | { type: 'start' | 'complete' | 'error' | 'permissions-failed' | 'reset' };

export function bleSearchStateReducer(state: BleSearchState, action: BleSearchAction): BleSearchState {
  // Outside an ongoing search the list counts as empty: an 'add' after a completed search starts
  // with that one device, and a second 'complete' finds none.
  const devices = state?.type === 'ongoing' ? state.devices : [];
  switch (action.type) {
    case 'start':
      return { type: 'ongoing', devices: [] };
    case 'add':
      // The same object goes back for an `id` already listed, so the caller can tell by identity
      // that nothing changed.
      if (devices.some(({ id }) => id === action.device.id)) return state;
      return { type: 'ongoing', devices: [...devices, action.device] };
    case 'complete':
      return { type: 'completed', success: true, devices };
    case 'error':
      return { type: 'completed', success: false };
    case 'permissions-failed':
      return { type: 'permissions-failed' };
    case 'reset':
      return undefined;
  }
}

export const devicesOf = (state: BleSearchState): readonly BleDescriptor[] =>
  state && 'devices' in state ? state.devices : [];

/** What a search needs of the user, and tells them. */
export interface BluetoothUser {
  /** Says itself why not. */
  allowsSearch(): Promise<boolean>;
  onPoweredOff(): void;
  onUnauthorized(): void;
  onScanError(error: unknown): void;
}

/** Scans whenever the adapter becomes available, until it is stopped. */
export function runBleSearch(
  port: Pick<LedgerPort, 'watchAdapter' | 'search'>,
  user: BluetoothUser,
  dispatch: (action: BleSearchAction) => void,
): Stop {
  let isOver = false;
  let isAvailable = false;
  let stopWatching: Stop | undefined;
  let stopScan: Stop | undefined;

  function fail(error: unknown): void {
    user.onScanError(error);
    dispatch({ type: 'error' });
  }

  function scan(): void {
    stopScan?.();
    dispatch({ type: 'start' });
    stopScan = port.search({
      onDevice: (device) => dispatch({ type: 'add', device }),
      onComplete: () => dispatch({ type: 'complete' }),
      onError: fail,
    });
  }

  function watch(): void {
    stopWatching = port.watchAdapter(({ type, available }) => {
      // Only the step from unavailable to available starts a scan. A repeated event would
      // otherwise empty the list through 'start'.
      if (available && !isAvailable) scan();
      isAvailable = available;
      if (type === 'PoweredOff' || type === 'Unauthorized') stopScan?.();
      if (type === 'PoweredOff') user.onPoweredOff();
      if (type === 'Unauthorized') user.onUnauthorized();
    });
  }

  user.allowsSearch().then(
    (isAllowed) => isAllowed && !isOver && watch(),
    (error) => isOver || fail(error),
  );
  // While the permission is still being asked for there is nothing to stop yet. `isOver` then
  // keeps `watch` from running and a late error from being reported.
  return () => {
    isOver = true;
    stopWatching?.();
    stopScan?.();
  };
}
