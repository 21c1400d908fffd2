/*
 * Collects, through one hook per source, everything a choice of recipients is built from, and
 * leaves the merging to recipientsOf. The sending account steers it: it is taken out of the
 * device's own wallets and decides which recent targets are looked up. Nothing is stored here, so
 * each render passes on the hooks' current values.
 */
import { useAppState } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useWalletsSettings } from '@/core/preferences/walletSettings';
import { settings } from '@/core/settings';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { useGaslessConfig } from '@/sync/transfers/gasless';
import { Address, parseAddress } from '@/ton/address';
import { useNuvelaAccountTargets } from '../../data/nuvelaTargets';
import { type MyWalletEntry, type Recipients, recipientsOf } from './recipients';
import { useRecentTargets } from './useRecentTargets';

/** The wallets of the device, those of a hardware wallet last, without the sending one. */
export function useOtherWallets(sender: Address): MyWalletEntry[] {
  const { addresses } = useAppState();
  const { wallets } = useLedgerTransport();
  const defaultNameOf = useDefaultWalletName();
  // An address that parseAddress can't read becomes an empty list, which flatMap drops. Such a
  // wallet is left out, and the others still show.
  const hardware = wallets.flatMap(({ address }) => parseAddress(address) ?? []);
  return [
    ...addresses.map(({ address }) => ({ address, defaultName: defaultNameOf(address), isLedger: false })),
    ...hardware.map((address) => ({ address, defaultName: defaultNameOf(address), isLedger: true })),
  ].filter(({ address }) => !address.equals(sender));
}

export function useRecipients(account: string): Recipients {
  const { isTestnet } = useNetwork();
  const [bounceableFormat] = useBounceableWalletFormat();
  const [walletsSettings] = useWalletsSettings();
  const { state, asContact } = useAddressBookContext();
  const knownWallets = useKnownWallets(isTestnet);
  const nuvelaAccounts = useNuvelaAccountTargets(account);
  // The account has to be a well-formed address: the parsed value is used at once, without the
  // fallback that hardware addresses get.
  const myWallets = useOtherWallets(Address.parse(account));
  const recentTargets = useRecentTargets(account);
  // Undefined as long as there is no gasless config. The neverRecent list then holds an undefined
  // entry, which recipientsOf has to accept.
  const relay = useGaslessConfig()?.relay_address;
  return recipientsOf({
    testOnly: isTestnet,
    bounceableFormat,
    nuvelaAccounts,
    myWallets,
    walletsSettings,
    contacts: state.contacts,
    asContact,
    knownWallets,
    recentTargets,
    neverRecent: [settings.NEVER_RECENT_ADDRESS, relay],
  });
}
