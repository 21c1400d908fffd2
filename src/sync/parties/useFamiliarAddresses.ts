import { useAtomValue } from 'jotai';
import type { WalletAccount } from '@/core/appState/appState';
import { useAppState } from '@/core/appState/appStateAtom';
import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, useNetwork } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import type { Familiar, Payment } from './impostors';
import { type KnownWallets, useKnownWallets } from './knownWallets';
import { useOwnNuvelaAccounts } from './ownNuvelaAccounts';
import { paidAddressesAtom } from './paidAddresses';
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
    const onTon = [...[...own, ...ledger].map(({ address }) => address), ...Object.keys(contacts)];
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

const familiarAmong = rememberLast(
  (trusted: ReadonlySet<string>, wellKnown: KnownWallets, paid: readonly Payment[]): Familiar =>
    new Map([
      ...paid.map(({ key, time }) => [key, time] as const),
      ...[...trusted, ...wellKnown.keys()].map((key) => [key, 0] as const),
    ]),
);

/** Whom the user knows: those, well-known parties, and whom this device has paid. */
export const useFamiliarAddresses = (): Familiar =>
  familiarAmong(useTrustedAddresses(), useKnownWallets(useNetwork().isTestnet), useAtomValue(paidAddressesAtom));
