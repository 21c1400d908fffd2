/*
 * Recomputes the hash of each code cell and compares it with the recorded one; the paired name
 * shows which contract differs.
 */
import { expect, test } from 'vitest';
import { toHex } from '@/ton/bytes';
import { type ContractName, contractCode } from './codes';
import codes from './contract-codes.json' with { type: 'json' };

test('every contract code has the hash that it is known by', () => {
  for (const [name, { hash }] of Object.entries(codes)) {
    expect([name, toHex(contractCode(name as ContractName).hash())]).toEqual([name, hash]);
  }
});
