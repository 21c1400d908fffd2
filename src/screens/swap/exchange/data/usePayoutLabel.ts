/*
 * Turns a payout address into a short label, putting a wallet name before it when the address has
 * a default name.
 */
import { useAtomValue } from 'jotai';
import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { Address, parseAddress } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';

/** Where an order pays out to: a short address, after the wallet's name if it is one of the user's. */
export function usePayoutLabel(payoutAddress: string): string {
  const { isTestnet: testOnly } = useNetwork();
  const address = parseAddress(payoutAddress) ?? undefined;
  const ledgerWallets = useAtomValue(listedLedgerWalletsAtom);
  // Without a parsed address nothing matches, so the wallet doesn't count as a Ledger one.
  const isLedger = ledgerWallets.some((wallet) => address?.equals(Address.parse(wallet.address)));
  const bounceable = useOwnBounceable(isLedger);
  const [{ name }] = useWalletSettings(address);
  const defaultNameOf = useDefaultWalletName();
  const defaultName = defaultNameOf(address);

  // Text that can't be parsed as an address is shortened as it stands.
  const short = ellipsiseAddress(address?.toString({ testOnly, bounceable }) ?? payoutAddress, { start: 5, end: 5 });
  // The default name decides whether a name shows at all; a name from the settings merely replaces
  // it, and an empty one doesn't.
  return defaultName ? `${name || defaultName} (${short})` : short;
}
