import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useSolanaSelectedAccount } from '@/core/appState/currentAddress';
import { useNetwork } from '@/core/network';
import { useAppMode } from '@/core/preferences/appMode';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { PerfText } from '@/ui/components/PerfText';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';
import { nuvelaUrl } from '../../card/data/nuvelaUrl';
import { useIsConnectAppReady } from '../../card/data/useIsConnectAppReady';
import { NuvelaUserState, useNuvelaAccountStatus } from '../../card/data/useNuvelaAccountStatus';
import { useNuvelaAccounts } from '../../card/data/useNuvelaAccounts';
import { useLedgerTransport } from '../../ledger/data/useLedgerTransport';
import { useQRCodeHandler } from '../../links/scan/data/useQRCodeHandler';
import { buttonOf, openAction, type WalletAction } from '../data/actions';
import { useToastMargin } from './tabBar';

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
  const account = useSelectedAccount();
  const solanaAddress = useSolanaSelectedAccount() ?? undefined;
  const ledgerAddress = useLedgerTransport().addr?.address;
  const address = isLedger ? ledgerAddress : account?.addressString;

  const [isWallet] = useAppMode(address, { isLedger });
  const accounts = useNuvelaAccounts(address, isLedger ? undefined : solanaAddress)?.accounts ?? [];
  const status = useNuvelaAccountStatus(address);
  const isConnected = useIsConnectAppReady(nuvelaUrl(isTestnet), address);
  const isCardAppReady = isConnected && status?.state !== NuvelaUserState.NeedEnrollment;
  const onScanned = useQRCodeHandler({ toastProps: { marginBottom: useToastMargin() } });

  const { icon, title, isDisabled } = buttonOf(action.type, { isWallet, accounts });
  const open = () =>
    openAction(action, navigation, {
      isTestnet,
      isLedger,
      ledgerAddress,
      fromHomeScreen,
      isWallet,
      accounts,
      isCardAppReady,
      onScanned,
    });
  return (
    <Press role="button" disabled={isDisabled} onPress={open} style={[styles.button, isDisabled && styles.dimmed]}>
      <View style={[styles.badge, { backgroundColor: theme.accent }]}>
        <Icon name={icon} color={theme.white} />
      </View>
      <PerfText
        numberOfLines={1}
        adjustsFontSizeToFit={action.type !== 'sendSolana'}
        minimumFontScale={0.7}
        style={[Typography.medium13_18, styles.title, { color: theme.textPrimary }]}
      >
        {title}
      </PerfText>
    </Press>
  );
});

const styles = StyleSheet.create({
  button: { flex: 1, alignItems: 'center', gap: 6, borderRadius: 16, outlineOffset: -2 },
  dimmed: { opacity: 0.5 },
  badge: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  title: { maxWidth: '100%', paddingHorizontal: 2, textAlign: 'center' },
});
