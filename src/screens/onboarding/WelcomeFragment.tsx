/*
 * Shows the welcome slides above two buttons, one leading to the creation of a wallet and the
 * other to the choice of an import. It keeps no state of its own; the hook for a waiting
 * invitation runs for as long as the screen is mounted.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { RoundButton } from '@/ui/components/RoundButton';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useWaitingInvitation } from '../links/open/data/useWaitingInvitation';
import { WelcomeSlider } from './components/WelcomeSlider';

/** The first screen of a device without a wallet. */
export const WelcomeFragment = systemFragment(WelcomeScreen);

function WelcomeScreen() {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const { navigate } = useTypedNavigation();
  useWaitingInvitation();

  // The event goes out on the press, before the legal screen opens, so a user who turns back there
  // has been counted. The import button sends no event here.
  const create = () => {
    trackEvent(MixpanelEvent.WalletCreate, undefined, isTestnet, true);
    navigate('LegalCreate');
  };
  // The bottom margin is the inset or 16, not their sum: 34 stays 34, and 0 becomes 16.
  return (
    <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
      <WelcomeSlider style={{ paddingTop: top }} />
      <View style={[styles.actions, { marginBottom: bottom || 16 }]}>
        <RoundButton title={t('welcome.createWallet')} onPress={create} />
        <RoundButton
          title={t('welcome.importWallet')}
          display="secondary"
          onPress={() => navigate('WalletImportSelector')}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  actions: { paddingHorizontal: 16, paddingTop: 16, gap: 16 },
});
