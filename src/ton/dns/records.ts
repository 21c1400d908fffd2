/*
 * Builds and reads the cells of DNS records and the message body that sets one. The edit functions
 * go from address text to a record and then to createChangeDnsContentPayload, which names the
 * record by its category's hash. Reading checks a record's 16-bit tag before its address.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { Address } from '../address';
import { toHex, utf8 } from '../bytes';
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';

export const DNS_CATEGORY_NEXT_RESOLVER = 'dns_next_resolver';
export const DNS_CATEGORY_WALLET = 'wallet';
export const DNS_CATEGORY_SITE = 'site';

const smartContractTag = 0x9fd3;
const nextResolverTag = 0xba93;
const changeRecordOp = 0x4eb1f0f9;

/** The id of a record category. No category gives 0, which asks a resolver for all its records. */
export function categoryToBN(category?: string): bigint {
  // The 32 bytes of the hash become one 256-bit number, which fits the field in
  // createChangeDnsContentPayload.
  return category ? BigInt(`0x${toHex(sha256(utf8.encode(category)))}`) : 0n;
}

export function createSmartContractAddressRecord(address: Address): Cell {
  return beginCell().storeUint(smartContractTag, 16).storeAddress(address).storeUint(0, 8).endCell();
}

export function createNextResolverRecord(address: Address): Cell {
  return beginCell().storeUint(nextResolverTag, 16).storeAddress(address).endCell();
}

export const readSmartContractAddressRecord = (record: Cell) => readAddressRecord(record, smartContractTag);
export const readNextResolverRecord = (record: Cell) => readAddressRecord(record, nextResolverTag);

function readAddressRecord(record: Cell, tag: number): Address {
  const slice = record.beginParse();
  // The length is tested first so that a record under 16 bits gives this error as well, not one
  // from loadUint.
  if (slice.remainingBits < 16 || slice.loadUint(16) !== tag) {
    throw new Error('Invalid dns record value prefix');
  }
  // The 8 zero bits at the end of a smart contract record are not looked at.
  return slice.loadAddress();
}

/** The message body that makes a DNS item set a record, or delete it when there is no value. */
export function createChangeDnsContentPayload(request: {
  category: string;
  value?: Cell | null;
  queryId?: number | bigint;
}): Cell {
  const body = beginCell()
    .storeUint(changeRecordOp, 32)
    .storeUint(request.queryId ?? 0, 64)
    .storeUint(categoryToBN(request.category), 256);
  // Without a value the body ends after 32 + 64 + 256 = 352 bits; the missing reference is what
  // tells deleting from setting.
  return (request.value ? body.storeRef(request.value) : body).endCell();
}

export function editResolverPayload(addressText: string): Cell {
  const value = createNextResolverRecord(Address.parse(addressText));
  return createChangeDnsContentPayload({ category: DNS_CATEGORY_NEXT_RESOLVER, value });
}

export function editWalletPayload(addressText: string): Cell {
  const value = createSmartContractAddressRecord(Address.parse(addressText));
  return createChangeDnsContentPayload({ category: DNS_CATEGORY_WALLET, value });
}
