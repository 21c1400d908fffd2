/*
 * Says that permissions are missing and offers a button for giving them.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';
import { obtainBluetoothPermissions, openSettings } from '@/ui/feedback/permissions';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/**
 * The system's own request comes first, and the settings open only when it ends without the
 * permissions. The outcome isn't passed on, so whoever shows this view has to find out by itself
 * that the search is allowed now.
 */
async function givePermissions(): Promise<void> {
  if (!(await obtainBluetoothPermissions())) await openSettings();
}

/** Stands in place of the devices while the app may not search for any. */
export function PermissionsView() {
  const theme = useTheme();
  return (
    <View style={styles.box}>
      <Text style={[Typography.semiBold17_24, styles.text, { color: theme.textPrimary }]}>
        {t('hardwareWallet.errors.permissions')}
      </Text>
      <RoundButton title={t('hardwareWallet.actions.givePermissions')} action={givePermissions} />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flexGrow: 1, justifyContent: 'center', gap: 16, padding: 16 },
  text: centredText,
});
