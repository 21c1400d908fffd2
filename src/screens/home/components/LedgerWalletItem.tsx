/*
 * Turns one hardware-wallet account into a row with its own name, colour and address format. A tap
 * makes the account current in the transport and then opens its home.
 */
import { memo } from 'react';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { parseAddress } from '@/ton/address';
import { WalletRow } from '@/ui/addresses/WalletRow';
import { avatarColor } from '@/ui/avatars/avatarColors';

interface LedgerWalletItemProps {
  ledgerWallet: LedgerWallet;
  selected: boolean;
}

/** An account of a hardware wallet in the list of all wallets. A tap goes on to its own home. */
export const LedgerWalletItem = memo(function LedgerWalletItem(props: LedgerWalletItemProps) {
  const { ledgerWallet, selected } = props;
  const { isTestnet } = useNetwork();
  const bounceable = useOwnBounceable(true);
  const { setAddr } = useLedgerTransport();
  const { navigateLedgerApp } = useTypedNavigation();
  const address = parseAddress(ledgerWallet.address);
  // A hook can't be skipped, so an address that didn't parse goes in as undefined and the row is
  // dropped only afterwards.
  const [settings] = useWalletSettings(address ?? undefined);
  const defaultNameOf = useDefaultWalletName();
  if (!address) return null;

  // Avatar and colour hang on this form, not on the one shown in the row, so they stay the same
  // when the user changes the bounceable setting.
  const friendly = address.toString({ testOnly: isTestnet });
  return (
    <WalletRow
      name={settings.name || defaultNameOf(address)}
      address={address.toString({ testOnly: isTestnet, bounceable })}
      avatar={{ id: friendly, isLedger: true, backgroundColor: avatarColor(friendly, settings.color) }}
      selected={selected}
      onPress={() => {
        // Chosen before the navigation, so that the screen opens for this account.
        setAddr(ledgerWallet);
        navigateLedgerApp();
      }}
    />
  );
});
