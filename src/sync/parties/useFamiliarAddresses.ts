import { useAtomValue } from 'jotai';
import type { WalletAccount } from '@/core/appState/appState';
import { useAppState } from '@/core/appState/appStateAtom';
import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, useNetwork } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import type { Familiar } from './impostors';
import { useKnownWallets } from './knownWallets';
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

/** Whom the user knows: those, well-known parties, and whom this device has paid. */
export function useFamiliarAddresses(): Familiar {
  const always = [...useTrustedAddresses(), ...useKnownWallets(useNetwork().isTestnet).keys()];
  const paid = useAtomValue(paidAddressesAtom);
  return new Map([...paid.map(({ key, time }) => [key, time] as const), ...always.map((key) => [key, 0] as const)]);
}
