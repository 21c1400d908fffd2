import { useSyncExternalStore } from 'react';
import { z } from 'zod';
import { isSealed, sealedEntry } from '@/core/secrets/sealedEntry';
import { storage } from '@/core/stores/storage';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { removeProvisioningCredentials } from './credentialSet';

// What the card service knows a wallet's holder by. An `address` is the wallet's friendly text for its network.

/** Each of them once made every token of an earlier version worthless. */
const MIGRATIONS = ['nuvela-token-ton-connect', 'nuvela-token-solana', 'nuvela-token-migration-0'];

const keyOf = (address: string) => `nuvela-jwt-${address}`;
const flagsOf = (address: string) => MIGRATIONS.map((name) => `${name}-${address}`);
const entryOf = (address: string) => sealedEntry(storage, keyOf(address), z.string());
const dueMigration = (address: string) => flagsOf(address).find((flag) => storage.getBoolean(flag) !== true);

/** Screens ask at each drawing. */
const opened = new Map<string, { sealed: string; token: string | null }>();

const listeners = new Set<() => void>();
function tellListeners(): void {
  for (const listener of listeners) listener();
}
export function subscribeToNuvelaTokens(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

function openStored(address: string): string | null {
  const stored = storage.getString(keyOf(address));
  if (stored === undefined || dueMigration(address)) return null;
  if (!isSealed(stored)) return stored;
  if (opened.get(address)?.sealed !== stored) {
    opened.set(address, { sealed: stored, token: entryOf(address).open() ?? null });
  }
  return opened.get(address)!.token;
}

function readStored(address: string): string | null {
  try {
    return openStored(address);
  } catch {
    return null;
  }
}

function migrate(address: string): void {
  const flag = storage.getString(keyOf(address)) !== undefined && dueMigration(address);
  if (!flag) return;
  deleteNuvelaToken(address);
  storage.set(flag, true);
}

/** Null also while the device key can't be read. */
export function getNuvelaToken(address: string): string | null {
  migrate(address);
  return readStored(address);
}

/** For whoever takes null as "not enrolled": raises while the device key can't be read. */
export function openNuvelaToken(address: string): string | null {
  migrate(address);
  const token = openStored(address);
  // They may have asked while it didn't open.
  tellListeners();
  return token;
}

export const useNuvelaToken = (address: string): string | null =>
  useSyncExternalStore(subscribeToNuvelaTokens, () => readStored(address));

/** Raises while the device key can't be read. */
export function setNuvelaToken(address: string, token: string): void {
  entryOf(address).update(() => token);
  for (const flag of flagsOf(address)) storage.set(flag, true);
  tellListeners();
}

export function deleteNuvelaToken(address: string): void {
  void removeProvisioningCredentials(address);
  remove(address);
  const { status, iban } = queries.nuvela(address);
  queryClient.setQueryData(status, { state: 'need-enrollment' });
  queryClient.setQueryData(iban, { enabled: false });
}

/** For a wallet that leaves the device: also takes what was read with them. Give every text of its address. */
export function forgetNuvelaTokens(addresses: readonly string[]): void {
  void removeProvisioningCredentials(...addresses);
  for (const address of addresses) {
    const { all, otp } = queries.nuvela(address);
    for (const queryKey of [all, otp]) queryClient.removeQueries({ queryKey });
    remove(address);
    for (const flag of flagsOf(address)) storage.delete(flag);
  }
}

function remove(address: string): void {
  storage.delete(keyOf(address));
  opened.delete(address);
  tellListeners();
}

/** A refusal can come after a new enrolment, whose token it must not take. */
export function dropRefusedToken(address: string, token: string): void {
  if (readStored(address) === token) deleteNuvelaToken(address);
}
