import { sha256 } from '@noble/hashes/sha2.js';
import { Address } from '@/ton/address';
import { utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { categoryToBN, createSmartContractAddressRecord, DNS_CATEGORY_WALLET } from '@/ton/dns/records';
import { ref, uintBig } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';
import { contractAddress } from './account';
import type { Chain } from './chain';
import { contractCode } from './codes';
import { dnsRootAddress } from './config';

/** The collection of all names that end in .ton. */
export const nameCollection = new Address(0, sha256(utf8.encode('names')));

/** Puts the root resolver and the collection on the chain. */
export function openNames(chain: Chain): void {
  const nobody = new Address(0, new Uint8Array(32));
  chain.put({
    address: dnsRootAddress,
    code: contractCode('dnsRoot'),
    data: beginCell().storeAddress(nameCollection).storeAddress(nobody).storeAddress(nobody).endCell(),
    balance: 10n ** 9n,
  });
  chain.put({
    address: nameCollection,
    code: contractCode('dnsCollection'),
    data: beginCell().storeRef(beginCell().endCell()).storeRef(contractCode('dnsItem')).endCell(),
    balance: 10n ** 9n,
  });
}

/** Puts the item of 'alice' (alice.ton) on the chain, with a record that names its owner's wallet. */
export function registerName(chain: Chain, name: string, owner: Address): Address {
  const nameCell = beginCell().storeStringTail(name).endCell();
  const index = nameCell.hash();
  const records = new Dictionary(uintBig(256), ref).set(
    categoryToBN(DNS_CATEGORY_WALLET),
    createSmartContractAddressRecord(owner),
  );
  const data = beginCell()
    .storeBytes(index)
    .storeAddress(nameCollection)
    .storeAddress(owner)
    .storeRef(beginCell().storeUint(0, 8).storeMaybeRef(records.toCell()).endCell())
    .storeRef(nameCell)
    .storeBit(0)
    .storeUint(chain.newest.time, 64)
    .endCell();
  const address = itemAddress(index);
  chain.put({ address, code: contractCode('dnsItem'), data, balance: 10n ** 9n });
  return address;
}

/** Where the collection's own code looks for an item. */
function itemAddress(index: Uint8Array): Address {
  const data = beginCell().storeBytes(index).storeAddress(nameCollection).endCell();
  return contractAddress(contractCode('dnsItem'), data);
}

/** The whole name of an item of the collection, such as 'alice.ton'. */
export function readName(chain: Chain, item: Address): string | null {
  const { exitCode, stack } = chain.run(item, 'get_nft_data', []);
  const [, , collection, , content] = stack;
  if (exitCode > 1 || collection?.type !== 'slice' || content?.type !== 'cell') return null;
  if (!collection.cell.beginParse().loadMaybeAddress()?.equals(nameCollection)) return null;
  const [domain] = chain.run(item, 'get_domain', []).stack;
  return domain?.type === 'slice' ? `${domain.cell.beginParse().loadStringTail()}.ton` : null;
}

/** The names whose items say that they belong to this owner, oldest first. */
export function namesOf(chain: Chain, owner: Address): { item: Address; name: string }[] {
  const code = contractCode('dnsItem');
  return chain.contracts.flatMap((item) => {
    if (!chain.account(item).code?.equals(code)) return [];
    const holder = chain.run(item, 'get_nft_data', []).stack[3];
    const isOwn = holder?.type === 'slice' && holder.cell.beginParse().loadMaybeAddress()?.equals(owner);
    const name = isOwn && readName(chain, item);
    return name ? { item, name } : [];
  });
}
