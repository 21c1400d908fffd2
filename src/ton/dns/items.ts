/*
 * Calls getters of DNS item contracts at a block the caller picks and turns the stack items into
 * plain values. Calls to an item go through readItems, which raises an error when too few stack
 * items come back; one of an unexpected type gives null or 0 instead. getDomainName then resolves
 * the name an item claims and compares the outcome with that item.
 */
import type { Address } from '../address';
import type { Cell } from '../cell/Cell';
import type { TonClient4 } from '../client/TonClient4';
import type { TupleItem } from '../tlb/stack';
import { DNS_CATEGORY_NEXT_RESOLVER } from './records';
import { resolveDomain } from './resolveDomain';

type Client = Pick<TonClient4, 'runMethod'>;

export interface DnsAuctionInfo {
  maxBidAddress: Address;
  /** Nanotons. */
  maxBidAmount: bigint;
  /** Unix seconds. */
  auctionEndTime: number;
}

export async function getAuctionInfo(client: Client, seqno: number, address: Address): Promise<DnsAuctionInfo | null> {
  const [bidder, amount, endTime] = await readItems(client, seqno, address, 'get_auction_info', 3);
  if (bidder?.type !== 'slice' || amount?.type !== 'int' || endTime?.type !== 'int') {
    return null;
  }
  return {
    maxBidAddress: bidder.cell.beginParse().loadAddress(),
    maxBidAmount: amount.value,
    auctionEndTime: Number(endTime.value),
  };
}

export interface DnsItemData {
  isInitialized: boolean;
  index: bigint | null;
  collectionAddress: Address | null;
  ownerAddress: Address | null;
  contentCell: Cell;
}

export async function getDnsData(client: Client, seqno: number, address: Address): Promise<DnsItemData | null> {
  const [init, index, collection, owner, content] = await readItems(client, seqno, address, 'get_nft_data', 5);
  if (content?.type !== 'cell') {
    return null;
  }
  // TVM's true is −1, so 1 wouldn't count. An item that isn't initialized gets no owner, even if
  // the contract returned one.
  const isInitialized = init?.type === 'int' && init.value === -1n;
  return {
    isInitialized,
    index: index?.type === 'int' ? index.value : null,
    collectionAddress: collection?.type === 'slice' ? collection.cell.beginParse().loadAddress() : null,
    ownerAddress: isInitialized && owner?.type === 'slice' ? owner.cell.beginParse().loadAddress() : null,
    contentCell: content.cell,
  };
}

/** Unix seconds. */
export async function getDnsLastFillUpTime(client: Client, seqno: number, address: Address): Promise<number> {
  const [time] = await readItems(client, seqno, address, 'get_last_fill_up_time', 1);
  return time?.type === 'int' ? Number(time.value) : 0;
}

/**
 * The whole name that an item stands for, such as 'alice.ton'. Null unless the zone leads there: anybody can write a contract
 * that calls itself so. `root` is the root resolver.
 */
export async function getDomainName(
  client: Client,
  seqno: number,
  { root, item }: { root: Address; item: Address },
): Promise<string | null> {
  const [label] = await readItems(client, seqno, item, 'get_domain', 1);
  if (label?.type !== 'slice') return null;
  const name = label.cell.beginParse().loadStringTail();
  // resolveDomain asks for the newest block; answering with the given seqno keeps both lookups at
  // the block where the label was read.
  const reader = { getNewestBlock: async () => ({ seqno, now: 0 }), runMethod: client.runMethod.bind(client) };
  const nextOf = (resolver: Address, domain: string) =>
    resolveDomain(reader, resolver, domain, DNS_CATEGORY_NEXT_RESOLVER, { retry: (_, step) => step(), oneStep: true });
  // For the label alice, the root is asked one step for alice.ton and gives the zone, and the zone
  // is then asked for alice. The name stands if that leads to the item's own address; without a
  // zone the result is null.
  const zone = await nextOf(root, `${name}.ton`);
  const found = zone && (await nextOf(zone, name));
  return found?.equals(item) ? `${name}.ton` : null;
}

async function readItems(
  client: Client,
  seqno: number,
  address: Address,
  method: string,
  count: number,
): Promise<TupleItem[]> {
  const { result, exitCode } = await client.runMethod(seqno, address, method);
  // Extra items are let through, since the callers pick theirs by position.
  if (result.length < count) {
    throw new Error(`${method} gave ${result.length} of ${count} items (exit code ${exitCode})`);
  }
  return result;
}
