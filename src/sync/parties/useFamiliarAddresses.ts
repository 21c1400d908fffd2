/*
 * Joins the addresses that the user knows from several stores into two collections. The first is a
 * set of the app's wallets, Ledger wallets, contacts and card accounts. The second builds on it,
 * adds well-known parties and paid addresses, and gives every address a time and a worth. The
 * hooks read the stores and pass what they find as arguments to the remembered functions, which
 * read no store themselves.
 */
import { useAtomValue } from 'jotai';
import type { WalletAccount } from '@/core/appState/appState';
import { useAppState } from '@/core/appState/appStateAtom';
import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, useNetwork } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import type { Acquaintance, Acquaintances } from './impostors';
import { type KnownWallets, useKnownWallets } from './knownWallets';
import { useOwnNuvelaAccounts } from './ownNuvelaAccounts';
import { type Payment, paidAddressesAtom } from './paidAddresses';
import { useContacts } from './useContacts';

/** Many rows ask. */
const trustedAmong = rememberLast(
  (
    own: readonly WalletAccount[],
    ledger: readonly { address: string }[],
    contacts: Readonly<Record<string, unknown>>,
    cards: ReadonlyMap<string, unknown>,
    network: Network,
  ): ReadonlySet<string> => {
    // Wallets and contacts come in different forms, so they are collected first and then all
    // brought to one key.
    const onTon = [...[...own, ...ledger].map(({ address }) => address), ...Object.keys(contacts)];
    // Only the app's own wallets add a Solana address, derived from the public key. Card accounts
    // are already keyed in the final form. An address from two sources stands once.
    return new Set([
      ...onTon.map((address) => addressKey(address, network)),
      ...own.map(({ publicKey }) => solanaAddressFromPublicKey(publicKey)),
      ...cards.keys(),
    ]);
  },
);

/** Contacts, and the app's own wallets with their card accounts. On TON in the network's friendly form. */
export const useTrustedAddresses = (): ReadonlySet<string> =>
  trustedAmong(
    useAppState().addresses,
    useAtomValue(listedLedgerWalletsAtom),
    useContacts(),
    useOwnNuvelaAccounts(),
    useNetwork(),
  );

/**
 * The order matters, as a later entry overwrites an earlier one. A contact paid at 1,700,000,000
 * first gets that time and a worth of 100, then 0 and `Infinity`. The other way round, a payment
 * would lower the worth of a contact.
 */
const familiarAmong = rememberLast(
  (trusted: ReadonlySet<string>, wellKnown: KnownWallets, paid: readonly Payment[]): Acquaintances =>
    new Map([
      ...paid.map(({ key, time }): [string, Acquaintance] => [key, { since: time, worth: 100 }]),
      ...[...trusted, ...wellKnown.keys()].map((key): [string, Acquaintance] => [key, { since: 0, worth: Infinity }]),
    ]),
);

/** Whom the user knows: those, well-known parties, and whom this device has paid. */
export const useFamiliarAddresses = (): Acquaintances =>
  familiarAmong(useTrustedAddresses(), useKnownWallets(useNetwork().isTestnet), useAtomValue(paidAddressesAtom));
