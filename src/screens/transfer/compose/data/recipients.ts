/*
 * Gathers everybody whom the recipient picker can offer and cuts the lists to what a query and a
 * row limit let through. Entries carry a lower-case `searchable` text made when the lists are
 * built, so that a search is a plain substring test. Sections come out in a fixed order, and the
 * row limit counts across them in that order. Apart from this, payees are read out of stored
 * transactions as address texts.
 */
import type { WalletsSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import type { AddressSearchItem } from '@/navigation/params/settings';
import { addressKey } from '@/sync/cache/addressKey';
import { formatTransactions } from '@/sync/history/formatTransactions';
import { isPayee } from '@/sync/history/isPayee';
import type { FormatContext } from '@/sync/history/prepareMessages';
import type { StoredTransaction } from '@/sync/history/transactionRecords';
import { contactEntries, wantedText } from '@/sync/parties/contactSearch';
import type { AddressBook } from '@/sync/parties/contacts';
import type { KnownWallets } from '@/sync/parties/knownWallets';
import { type Address, type FriendlyAddress, parseAddress, parseFriendlyAddress } from '@/ton/address';
import { getAccountName } from '@/ui/format/getAccountName';
import type { NuvelaAccountTarget } from '../../data/nuvelaTargets';

export interface MyWalletEntry {
  address: Address;
  /** In place of one that the user has chosen. */
  defaultName: string;
  isLedger: boolean;
}

export interface RecipientSources {
  testOnly: boolean;
  bounceableFormat: boolean;
  nuvelaAccounts: readonly NuvelaAccountTarget[];
  /** Without the sending one. */
  myWallets: readonly MyWalletEntry[];
  walletsSettings: WalletsSettings;
  contacts: AddressBook['contacts'];
  asContact: (address: string) => { name: string } | null;
  knownWallets: KnownWallets;
  recentTargets: readonly string[];
  /** Who gets paid along the way, and is nobody's recipient. */
  neverRecent: readonly (string | undefined)[];
}

export type Recipients = Record<'nuvela' | 'recent' | 'contacts' | 'known' | 'own', AddressSearchItem[]>;

const textOf = ({ address, isBounceable, isTestOnly }: FriendlyAddress) =>
  address.toString({ bounceable: isBounceable, testOnly: isTestOnly });

const item = (type: AddressSearchItem['type'], title: string, addr: FriendlyAddress): AddressSearchItem => ({
  type,
  title,
  addr,
  searchable: `${title} ${textOf(addr)}`.toLowerCase(),
});

function nuvelaItem(target: NuvelaAccountTarget, isTestOnly: boolean): AddressSearchItem {
  const { address, accountType, accountIndex, name, memo } = target;
  const title = getAccountName(accountType, accountIndex, name);
  return { ...item('nuvela', title, { address, isBounceable: true, isTestOnly }), memo };
}

/** Everybody whom the picker can offer. */
export function recipientsOf(sources: RecipientSources): Recipients {
  const { testOnly, bounceableFormat, walletsSettings } = sources;
  const own = sources.myWallets.map(({ address, defaultName, isLedger }) => {
    // The settings are looked up by the address text for this network, whatever format the user
    // prefers. An empty name counts as none and gives way to the default.
    const walletSettings = walletsSettings[address.toString({ testOnly })];
    // A Ledger wallet is given in the non-bounceable form even when the bounceable one is
    // preferred.
    const addr = { address, isBounceable: bounceableFormat && !isLedger, isTestOnly: testOnly };
    return { ...item('own', walletSettings?.name || defaultName, addr), walletSettings, isLedger };
  });
  // A key that can't be read as an address drops its entry, here and for the known wallets.
  const contacts = contactEntries(sources.contacts).flatMap(({ key, name }) => {
    const addr = parseFriendlyAddress(key);
    return addr ? item('contact', name, addr) : [];
  });
  const known = [...sources.knownWallets].flatMap(([key, { name, ic }]) => {
    const addr = parseFriendlyAddress(key);
    return addr ? { ...item('known', name, addr), icon: ic } : [];
  });
  const nuvela = sources.nuvelaAccounts.map((target) => nuvelaItem(target, testOnly));
  return { nuvela, recent: recentOf(sources, own), contacts, known, own };
}

/** Whom transactions have paid, in the network's friendly form. */
export const paidBy = (sent: readonly StoredTransaction[], context: FormatContext): string[] =>
  formatTransactions(sent, context)
    .filter((tx) => isPayee(tx, { ...context.network, jettons: context.jettons }))
    .map(({ counterparty }) => addressKey(counterparty, context.network));

function recentOf(sources: RecipientSources, own: readonly AddressSearchItem[]): AddressSearchItem[] {
  const { testOnly, asContact, knownWallets } = sources;
  // Parsed, because the same address may be written in raw form here and in friendly form among
  // the targets. A missing one must not match anything, hence the optional call below.
  const excluded = sources.neverRecent.map((text) => parseAddress(text ?? ''));

  // Duplicates go by their text, and the first keeps its place: Anna, Shop, Anna becomes Anna,
  // Shop. Two forms of one address count as two, so the targets need to come in one form.
  return [...new Set(sources.recentTargets)].flatMap((target) => {
    const addr = parseFriendlyAddress(target);
    if (!addr || excluded.some((other) => other?.equals(addr.address))) return [];
    const key = addr.address.toString({ testOnly });
    // It is found by its address alone.
    const entry = { addr, searchable: target.toLowerCase() };

    // The first match decides the title: a contact, then a known wallet, then one of the user's
    // own.
    const contact = asContact(key);
    if (contact) return { ...entry, type: 'contact', title: contact.name };
    const known = knownWallets.get(key);
    if (known) return { ...entry, type: 'known', title: known.name };
    const mine = own.find((wallet) => wallet.addr.address.equals(addr.address));
    // The entry is spread last, so one's own wallet keeps its title and settings but takes the
    // address form and search text of the target.
    return mine ? { ...mine, ...entry } : { ...entry, type: 'unknown', title: t('contacts.unknown') };
  });
}

/** The sections that have somebody to show. Known wallets are many, and show only to those who search. */
export function searchRecipients({ nuvela, recent, contacts, known, own }: Recipients, query: string) {
  const sections = [
    { title: t('products.nuvela.accounts.title'), items: nuvela },
    { title: t('common.recent'), items: recent },
    { title: t('contacts.contacts'), items: query ? [...contacts, ...known] : contacts },
    { title: t('common.myWallets'), items: own },
  ];
  const wanted = wantedText(query);
  return sections
    .map(({ title, items }) => ({ title, items: items.filter(({ searchable }) => searchable.includes(wanted)) }))
    .filter(({ items }) => items.length > 0);
}

/** The first so many rows of all sections together. */
export function firstRows(sections: ReturnType<typeof searchRecipients>, count: number): typeof sections {
  // Shared by all sections, so they must be taken in order. With sections of 1, 4 and 1 rows and a
  // count of 2, the first goes whole, the second gives 1 row, and the third gets 0 and is left
  // out.
  let left = count;
  return sections.flatMap(({ title, items }) => {
    const first = items.slice(0, left);
    left -= first.length;
    return first.length > 0 ? { title, items: first } : [];
  });
}
