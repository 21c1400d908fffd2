/*
 * Reads the first ten accounts of a connected device and reports each stage. A pass checks the TON
 * app and then asks for one address after another, while the loop around it decides whether the
 * result is final or another pass is due.
 */
import { LockedDeviceError } from '@/ledger/errors';
import type { LedgerClient } from '@/ledger/LedgerClient.types';
import { pathFromAccountNumber } from '@/ledger/path';
import { tonAppState, type Wait } from '@/ledger/tonApp';
import { Address } from '@/ton/address';

const ACCOUNTS = 10;
const NEXT_PASS_MS = 1000;

export interface DeviceAccount {
  address: Address;
  publicKey: Uint8Array;
}

export type AccountsReading =
  | { state: 'loading' | 'closed-app' | 'locked-device' }
  /** By their number on the device. */
  | { state: 'active'; accs: DeviceAccount[] };

interface Options {
  isTestnet: boolean;
  /** Nothing is asked or reported once it aborts. */
  signal: AbortSignal;
  wait: Wait;
  report(reading: AccountsReading): void;
}

/** Tries again each second, but not for a closed app: opening that drops the link, and the next link reads anew. */
export async function readAccounts(client: LedgerClient, { isTestnet, signal, wait, report }: Options): Promise<void> {
  async function pass(): Promise<AccountsReading> {
    const app = await tonAppState(client, { wait, signal });
    if (app !== 'ready') return { state: app === 'locked' ? 'locked-device' : 'closed-app' };
    signal.throwIfAborted();
    // Reported only when the app is ready, so a device that stays locked doesn't switch between
    // two hints on each pass.
    report({ state: 'loading' });
    const accs: DeviceAccount[] = [];
    while (accs.length < ACCOUNTS) {
      signal.throwIfAborted();
      // The length of the list is also the next account number, from 0 to 9, so the order of
      // `accs` is that of the device.
      const { address, publicKey } = await client.getAddress(pathFromAccountNumber(accs.length, isTestnet), isTestnet);
      accs.push({ address: Address.parse(address), publicKey });
    }
    return { state: 'active', accs };
  }

  while (!signal.aborted) {
    // A lock in the middle of a pass becomes a reading like any other. Other errors become
    // `false`: nothing is reported, the last state stays on screen, and a new pass starts from
    // account 0 after the pause.
    const reading = await pass().catch((error) => error instanceof LockedDeviceError && locked);
    if (signal.aborted) return;
    if (reading) report(reading);
    if (reading && reading.state !== 'locked-device') return;
    await wait(NEXT_PASS_MS);
  }
}

const locked: AccountsReading = { state: 'locked-device' };
