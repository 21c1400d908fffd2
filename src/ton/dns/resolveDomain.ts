import type { Address } from '../address';
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { TonClient4 } from '../client/TonClient4';
import { domainToBytes } from './domain';
import {
  categoryToBN,
  DNS_CATEGORY_NEXT_RESOLVER,
  DNS_CATEGORY_WALLET,
  readNextResolverRecord,
  readSmartContractAddressRecord,
} from './records';

export interface ResolveDomainOptions {
  /** Repeats a read until the network answers. */
  retry: <T>(name: string, step: () => Promise<T>) => Promise<T>;
  /** Asks the first resolver only. */
  oneStep?: boolean;
}

/**
 * Looks up a record of a domain (zone included), beginning at the root resolver, all at one block.
 * Gives an address for the wallet and next-resolver categories, the record's cell for any other, null if there is none.
 */
export async function resolveDomain(
  client: Pick<TonClient4, 'getNewestBlock' | 'runMethod'>,
  resolver: Address,
  domain: string,
  category: typeof DNS_CATEGORY_WALLET | typeof DNS_CATEGORY_NEXT_RESOLVER,
  options: ResolveDomainOptions,
): Promise<Address | null>;
export async function resolveDomain(
  client: Pick<TonClient4, 'getNewestBlock' | 'runMethod'>,
  resolver: Address,
  domain: string,
  category: string | undefined,
  options: ResolveDomainOptions,
): Promise<Address | Cell | null>;
export async function resolveDomain(
  client: Pick<TonClient4, 'getNewestBlock' | 'runMethod'>,
  resolver: Address,
  domain: string,
  category: string | undefined,
  { retry, oneStep }: ResolveDomainOptions,
): Promise<Address | Cell | null> {
  let name = domainToBytes(domain);
  let current = resolver;
  const { seqno } = await client.getNewestBlock();

  while (true) {
    const found = await askResolver(client, seqno, current, name, category, retry);
    if (!found) {
      return null;
    }
    if (found.bytes === name.length) {
      switch (category) {
        case DNS_CATEGORY_NEXT_RESOLVER:
          return readNextResolverRecord(found.record);
        case DNS_CATEGORY_WALLET:
          return readSmartContractAddressRecord(found.record);
        default:
          return found.record;
      }
    }
    const next = readNextResolverRecord(found.record);
    if (oneStep) {
      return category === DNS_CATEGORY_NEXT_RESOLVER ? next : null;
    }
    current = next;
    name = name.slice(found.bytes);
  }
}

/** The record that a resolver has, and how many bytes of the name it answers for: at least one. */
async function askResolver(
  client: Pick<TonClient4, 'runMethod'>,
  seqno: number,
  resolver: Address,
  name: Uint8Array,
  category: string | undefined,
  retry: ResolveDomainOptions['retry'],
): Promise<{ bytes: number; record: Cell } | null> {
  const cell = beginCell().storeBytes(name).endCell();
  const { result } = await retry('dns-resolve', () =>
    client.runMethod(seqno, resolver, 'dnsresolve', [
      { type: 'slice', cell },
      { type: 'int', value: categoryToBN(category) },
    ]),
  );
  const [resolved, record] = result;
  if (result.length !== 2 || !resolved || !record) {
    throw new Error('Invalid dnsresolve response, res.length !== 2');
  }
  if (resolved.type !== 'int') {
    throw new Error('Invalid dnsresolve response, res[0].type !== int');
  }
  if (record.type === 'null') {
    return null;
  }
  if (record.type !== 'cell') {
    throw new Error('Invalid dnsresolve response, res[1].type !== cell');
  }
  if (resolved.value === 0n) {
    return null;
  }
  // A negative count would lengthen the name, and the search might never end.
  if (resolved.value < 0n || resolved.value % 8n !== 0n) {
    throw new Error('domain split not at a component boundary');
  }
  if (resolved.value > name.length * 8) {
    throw new Error(`invalid response ${resolved.value}/${name.length * 8}`);
  }
  return { bytes: Number(resolved.value) / 8, record: record.cell };
}
