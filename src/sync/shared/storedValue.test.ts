/*
 * Pins down the keys derived for a stored value, the signed read request, and how an answer is
 * opened or refused. `fetch` and the clock are replaced, so the request has the same bytes on each
 * run. `afterEach` puts both back.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fromBase64, toHex } from '@/ton/bytes';
import { contentKeys, readValue } from './storedValue';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const utilityKey = Uint8Array.from({ length: 64 }, (_, index) => index);
const owner = { utilityKey, network: { isTestnet: false }, name: 'addressbook-v1' };

test('the keys of a value never change, and differ by its name and network', async () => {
  const { signing, sealing } = contentKeys(owner);
  // Stored values are filed under this key. Another derivation would no longer find them.
  expect(toHex(signing.publicKey)).toBe('e2aea0d6ede4fa3b1817e32b4c647d57e5b87907e1d84d2aa56c8044618acf18');
  expect(toHex(sealing)).toBe('d065f635fcc9012f12e720b99bf5a5a5d8b348aed5640dfdafd4ac99ee701164');
  const others = [{ name: 'primaryCurrency-v1' }, { network: { isTestnet: true } }];
  const keys = [owner, ...others.map((other) => ({ ...owner, ...other }))].map(contentKeys);
  // Three owners with two keys each: six, if none is shared.
  expect(new Set(keys.flatMap((each) => [toHex(each.signing.publicKey), toHex(each.sealing)])).size).toBe(6);
});

test('a read names nothing but the key, and is valid for a minute', async () => {
  // Sixty seconds before the `time` expected below.
  vi.useFakeTimers({ now: 1_699_999_940_000 });
  const fetch = vi.fn(async () => Response.json({ ok: true, value: { seq: 3, value: 'AAAA' } }));
  vi.stubGlobal('fetch', fetch);
  // `AAAA` is three bytes that the sealing key doesn't open, so the value is null while `seq`
  // stays.
  expect(await readValue(owner)).toEqual({ seq: 3, value: null });

  const [[, { body }]] = fetch.mock.calls as unknown as [[string, { body: string }]];
  const { key, ...rest } = JSON.parse(body);
  expect(fromBase64(key)).toEqual(contentKeys(owner).signing.publicKey);
  expect(rest).toEqual({
    time: 1_700_000_000,
    signature: 'EAshj+oMasoNjkVmfvGX+839WwM/UCJsGGoJQsSYMcrZ832Cfa72926EH8tv6Q5FQv+5JJ1qnZcwxt1O83lRDA==',
  });

  // `readSchema` takes nothing but `ok: true`.
  fetch.mockImplementation(async () => Response.json({ ok: false }));
  await expect(readValue(owner)).rejects.toThrow('Invalid data');
});
