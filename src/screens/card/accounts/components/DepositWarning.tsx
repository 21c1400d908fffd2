/*
 * Draws a pressable line that explains in an alert why the account takes no direct deposit. The
 * press itself creates nothing: `onCreate` is handed on as the alert's callback.
 */
import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** The last line of an account whose contract takes no plain transfer. */
export function DepositWarning({ onCreate }: { onCreate: () => void }) {
  const theme = useTheme();
  const { navigateAlert } = useTypedNavigation();
  // The texts are looked up on the press, so the alert uses the language of that moment.
  const explain = () =>
    navigateAlert({
      title: t('products.nuvela.noDirectDeposit.alertTitle'),
      message: t('products.nuvela.noDirectDeposit.alertDescription'),
      buttonTitle: t('products.nuvela.noDirectDeposit.buttonTitle'),
      callback: onCreate,
    });
  return (
    <Press role="button" onPress={explain} style={[styles.line, { borderTopColor: theme.divider }]}>
      <Icon name="warning" color={theme.warning} />
      <Text numberOfLines={1} style={[Typography.medium15_20, styles.text, { color: theme.warning }]}>
        {t('products.nuvela.noDirectDeposit.warningTitle')}
      </Text>
      <Icon name="chevronRight" size={16} color={theme.iconPrimary} />
    </Press>
  );
}

/**
 * The text takes all the width between the two icons, which keeps the chevron at the right edge
 * and cuts a long translation to one line.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, height: 52, marginHorizontal: 20, borderTopWidth: 1 },
  text: { flex: 1 },
});
