import { useAtomValue } from 'jotai';
import { useAppState } from '@/core/appState/appStateAtom';
import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { useNetwork } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import { withPaid } from './impostors';
import { useOwnNuvelaAccounts } from './ownNuvelaAccounts';
import { paidAddressesAtom } from './paidAddresses';
import { useContacts } from './useContacts';

/**
 * Whom the user knows: contacts, the app's own wallets with their card accounts, and whom this device has paid. On TON in the
 * network's friendly form.
 */
export function useFamiliarAddresses(): ReadonlySet<string> {
  const network = useNetwork();
  const own = useAppState().addresses;
  const ledger = useAtomValue(listedLedgerWalletsAtom);
  const contacts = useContacts();
  const cards = useOwnNuvelaAccounts();
  const paid = useAtomValue(paidAddressesAtom);
  const onTon = [...[...own, ...ledger].map(({ address }) => address), ...Object.keys(contacts)];
  const known = new Set([
    ...onTon.map((address) => addressKey(address, network)),
    ...own.map(({ publicKey }) => solanaAddressFromPublicKey(publicKey)),
    ...cards.keys(),
  ]);
  return withPaid(known, paid);
}
