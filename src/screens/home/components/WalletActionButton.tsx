/*
 * Joins one action to the state it depends on. The account's mode, open card accounts and
 * readiness are read here; buttonOf turns them into icon, title and disabled state, and openAction
 * uses them again when the button is pressed. Both get the same isWallet and accounts, so what the
 * button shows matches what it does.
 */
import { memo } from 'react';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useAppMode } from '@/core/preferences/appMode';
import { useQRCodeHandler } from '@/navigation/links/useQRCodeHandler';
import { useToastMargin } from '@/navigation/tabBar';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { useOpenAccounts } from '@/sync/card/useOpenAccounts';
import { ActionButton } from '@/ui/assets/ActionBar';
import type { Theme } from '@/ui/theme/palettes';
import { useReadiness } from '../../card/data/readiness';
import { buttonOf, openAction, type WalletAction } from '../data/actions';

interface WalletActionButtonProps {
  action: WalletAction;
  navigation: TypedNavigation;
  theme: Theme;
  /** Works for the hardware-wallet account in use. */
  isLedger?: boolean;
  /** Lets the recipient decide on the chain. */
  fromHomeScreen?: boolean;
}

/** A round button with its name, for the wallet in use. */
export const WalletActionButton = memo(function WalletActionButton(props: WalletActionButtonProps) {
  const { action, navigation, theme, isLedger, fromHomeScreen } = props;
  const { isTestnet } = useNetwork();
  // Undefined when there is no account of this kind; the hooks below still run with it.
  const address = useAccountOfKind(isLedger)?.addressString;

  const [isWallet] = useAppMode(address);
  const accounts = useOpenAccounts(address);
  const isCardAppReady = useReadiness(address).forActions;
  // useToastMargin runs on every render as part of this argument, so the order of hooks holds.
  const onScanned = useQRCodeHandler({ toastProps: { marginBottom: useToastMargin() } });

  const { icon, title, isDisabled } = buttonOf(action.type, { isWallet, accounts });
  const open = () =>
    openAction(action, navigation, {
      isTestnet,
      isLedger,
      ledgerAddress: address,
      fromHomeScreen,
      isWallet,
      accounts,
      isCardAppReady,
      onScanned,
    });
  // Sending Solana keeps its full width; the other buttons may give way when the row is tight.
  const shrinks = action.type !== 'sendSolana';
  return (
    <ActionButton theme={theme} icon={icon} title={title} isDisabled={isDisabled} shrinks={shrinks} onPress={open} />
  );
});
