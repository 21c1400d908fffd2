/*
 * Shows a picture, a title and three reasons, with a button that moves the selected account to its
 * W5 wallet. The texts are looked up by the numbers in `reasons`, so the list and the translations
 * have to match. The button runs `update`, which switches first and replaces the home screen after
 * that.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { Scene } from '@/ui/drawings/Scene';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { switchToW5 } from './data/switchToW5';

/** What the W5 wallet of the selected key is good for, and the way to it. */
export const W5UpdateFragment = fragment(W5UpdateScreen);

/**
 * Each number is part of two translation keys, such as 'w5.update.subtitle_1' and
 * 'w5.update.description_1', and is the React key of its row. A new entry needs its own number and
 * both texts. `as const` keeps numbers and icon names as literal types instead of widening them to
 * `number` and `string`.
 */
const reasons = [
  { number: 1, icon: 'gasless' },
  { number: 2, icon: 'percent' },
  { number: 3, icon: 'key' },
] as const;

function W5UpdateScreen() {
  const theme = useTheme();
  const account = useSelectedAccount();
  const { isTestnet } = useNetwork();
  const { navigateAndReplaceHome } = useTypedNavigation();

  const update = async () => {
    // With no account selected there is nothing to switch, and a press has no effect.
    if (!account) return;
    try {
      // The order matters: if the switch raises, the navigation is skipped. The user stays on this
      // screen with an error message and can press again.
      switchToW5(account, isTestnet);
      navigateAndReplaceHome();
    } catch (error) {
      captureError(error, 'W5UpdateFragment:switch');
      showStorageError();
    }
  };
  return (
    <SettingsScreen>
      <Content contentContainerStyle={styles.content}>
        <View style={styles.picture}>
          <Scene name="w5" size={196} />
        </View>
        <Text role="heading" style={[Typography.semiBold27_32, styles.title, { color: theme.textPrimary }]}>
          {t('w5.update.title')}
        </Text>
        {reasons.map(({ number, icon }) => (
          <View key={number} style={styles.reason}>
            <Icon name={icon} color={theme.accent} style={styles.icon} />
            <View style={styles.texts}>
              <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
                {t(`w5.update.subtitle_${number}`)}
              </Text>
              <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
                {t(`w5.update.description_${number}`)}
              </Text>
            </View>
          </View>
        ))}
      </Content>
      <Buttons>
        <RoundButton title={t('w5.update.switch_button')} action={update} />
      </Buttons>
    </SettingsScreen>
  );
}

/**
 * `flex: 1` on `texts` gives them the width beside the icon, so that long ones wrap there.
 */
const styles = StyleSheet.create({
  content: { gap: 24 },
  picture: { alignItems: 'center' },
  title: { textAlign: 'center' },
  reason: { flexDirection: 'row', gap: 16, paddingHorizontal: 8 },
  icon: { marginTop: 26 },
  texts: { flex: 1, gap: 2 },
});
