/*
 * Runs the token store and the status query together, with `fetch` stubbed where an answer
 * matters. The tests follow a token from storing to forgetting, through a migration, through a
 * late answer for its predecessor, and through a time when the device key can't be read.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { storage } from '@/core/stores/storage';
import { getDeviceKey } from '@/platform/deviceKey';
import { freshDevice, mine } from '@/testing/connectRig';
import { fetchOnce, queryClient } from '../cache/queryClient';
import { forgetNuvelaTokens, getNuvelaToken, setNuvelaToken } from './nuvelaToken';
import { nuvelaStatusQuery } from './useNuvelaAccountStatus';

// The real device key stays in use until a test puts a failing one in its place; `mockReset`
// brings the real one back.
vi.mock('@/platform/deviceKey', { spy: true });

const address = `${mine}`;
const KEY = `nuvela-jwt-${address}`;
const status = nuvelaStatusQuery(address, { isTestnet: false });
/**
 * Without the zero, an answer younger than the query's 15 seconds would be taken from the cache
 * and nothing would be asked.
 */
const readStatus = () => fetchOnce({ ...status, staleTime: 0 });
const ownKeys = () => storage.keys().filter((key) => key.startsWith('nuvela'));

beforeEach(async () => {
  vi.mocked(getDeviceKey).mockReset();
  queryClient.clear();
  await freshDevice();
});

test('a fresh address keeps the token that it has just stored, sealed, until it is forgotten', () => {
  expect(getNuvelaToken(address)).toBeNull();
  setNuvelaToken(address, 'secret');
  // The first read unseals the text and the other three take it from memory. None of them
  // migrates, because storing a token also sets every migration flag.
  expect([1, 2, 3, 4].map(() => getNuvelaToken(address))).toEqual(Array(4).fill('secret'));
  expect(atob(storage.getString(KEY)!.replace('sealed:', ''))).not.toContain('secret');

  forgetNuvelaTokens([address]);
  // The migration flags start with "nuvela" too, so the empty list shows that they went with the
  // token.
  expect([getNuvelaToken(address), ownKeys()]).toEqual([null, []]);
});

test('plain text is read, unless it is from before a migration', () => {
  setNuvelaToken(address, 'secret');
  // Written past `setNuvelaToken`, so it isn't sealed, but the flags from the line before still
  // stand and it is taken as it is.
  storage.set(KEY, 'plain');
  expect(getNuvelaToken(address)).toBe('plain');

  // One missing flag is enough: the next read deletes the token and sets that flag.
  storage.delete(`nuvela-token-solana-${address}`);
  expect([getNuvelaToken(address), storage.getString(KEY)]).toEqual([null, undefined]);
});

test.each([
  ['refusal', new Response('', { status: 401 })],
  ['answer without a state', Response.json({ ok: true })],
  ['state', Response.json({ ok: true, state: { state: 'no-ref' } })],
])('a late %s for the old token leaves the new one', async (_, late) => {
  setNuvelaToken(address, 'old');
  vi.stubGlobal('fetch', async (_url: string, { body }: RequestInit) => {
    if (body !== '{"token":"old"}') return Response.json({ ok: true, state: { state: 'ok' } });
    // The new enrolment lands while the old token's call is still under way, so each late answer
    // meets a stored token that it wasn't asked with.
    setNuvelaToken(address, 'new');
    return late;
  });
  // The refusal raises "Unauthorized", and the second read asks with the new token. For the other
  // two answers the status read starts over by itself.
  expect(await readStatus().catch(readStatus)).toEqual({ state: 'ok' });
  expect(getNuvelaToken(address)).toBe('new');
});

test('while the device key is unreadable, nothing is deleted and the status stays', async () => {
  setNuvelaToken(address, 'secret');
  queryClient.setQueryData(status.queryKey, { state: 'ok' });
  vi.mocked(getDeviceKey).mockImplementation(() => {
    throw new Error('Locked');
  });
  // The getter turns the failure into null, but the status read must raise: taking null for "not
  // enrolled" would overwrite the saved "ok".
  expect(getNuvelaToken(address)).toBeNull();
  await expect(readStatus()).rejects.toThrow('Locked');

  vi.mocked(getDeviceKey).mockReset();
  expect([getNuvelaToken(address), queryClient.getQueryData(status.queryKey)]).toEqual(['secret', { state: 'ok' }]);
});
