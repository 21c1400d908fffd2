/*
 * Gathers what decides which actions a wallet or asset offers, lets actionsOf choose them and
 * draws a button for each. Without an asset the row counts as home's: it sits on the card, and its
 * buttons are told they were pressed from home.
 */
import { memo } from 'react';
import { useAppMode } from '@/core/preferences/appMode';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { useOpenAccounts } from '@/sync/card/useOpenAccounts';
import { useAppConfig } from '@/sync/config/appConfig';
import { useIsNeocryptoAvailable } from '@/sync/config/isNeocryptoAvailable';
import type { Address } from '@/ton/address';
import { ActionBar } from '@/ui/assets/ActionBar';
import type { Theme } from '@/ui/theme/palettes';
import { type ActionAsset, actionsOf } from '../data/actions';
import { WalletActionButton } from './WalletActionButton';

interface WalletActionsProps {
  theme: Theme;
  navigation: TypedNavigation;
  isTestnet: boolean;
  /** The asset whose screen the row stands on; none on home. */
  actionAsset?: ActionAsset;
  /** Whose mode and card accounts count. */
  address?: Address;
  isLedger?: boolean;
}

/** The bar of round buttons. On home it stands half on the card above it. */
export const WalletActions = memo(function WalletActions(props: WalletActionsProps) {
  const { theme, navigation, isTestnet, actionAsset, address, isLedger } = props;
  // Home passes no address for a hardware wallet and asset screens pass none at all, so the mode
  // must be found with isLedger alone.
  const [isWallet] = useAppMode(address, { isLedger });
  const hasAccounts = useOpenAccounts(address).length > 0;
  // A config that hasn't arrived, or that lacks the flag, means no swap.
  const canSwap = useAppConfig().features?.swap === true;
  const canBuy = useIsNeocryptoAvailable();

  // Each type may occur only once in the result, since it serves as the key of its button.
  const actions = actionsOf({ isTestnet, isLedger, isWallet, hasAccounts, canBuy, canSwap, asset: actionAsset });
  return (
    <ActionBar theme={theme} isOnCard={!actionAsset}>
      {actions.map((action) => (
        <WalletActionButton
          key={action.type}
          action={action}
          navigation={navigation}
          theme={theme}
          isLedger={isLedger}
          fromHomeScreen={!actionAsset}
        />
      ))}
    </ActionBar>
  );
});
