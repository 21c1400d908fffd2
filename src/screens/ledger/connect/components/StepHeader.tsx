/*
 * Draws the sheet's title with a button that goes back, and a large heading below it when one is
 * given.
 */
import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** The top of each screen on the way to a device. */
export function StepHeader({ heading }: { heading?: string }) {
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  // An empty `heading` counts as none, so no blank line with its margins is left. Level 2 ranks it
  // below the sheet's title for screen readers.
  return (
    <>
      <SheetHeader title={t('hardwareWallet.title')} onBackPressed={goBack} />
      {heading ? (
        <Text
          role="heading"
          aria-level={2}
          style={[Typography.semiBold32_38, styles.heading, { color: theme.textPrimary }]}
        >
          {heading}
        </Text>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  heading: { marginHorizontal: 16, marginTop: 16, marginBottom: 8 },
});
