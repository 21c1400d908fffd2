import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Marks a jetton whose transfers can pay the network's fee in the jetton itself, and explains that. */
export function GaslessInfoButton() {
  const theme = useTheme();
  const { navigateAlert } = useTypedNavigation();
  return (
    <Press
      role="link"
      style={styles.row}
      onPress={() => navigateAlert({ title: t('common.gasless'), message: t('w5.gaslessInfo') })}
    >
      <View style={styles.start} />
      <Icon name="gasless" size={18} color={theme.textSecondary} />
      <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{t('common.gasless')}</Text>
    </Press>
  );
}

const styles = StyleSheet.create({
  // Where the word has no room beside the name it wraps, out of sight, and then the picture does.
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: 4,
    rowGap: 8,
    flexShrink: 1e6,
    height: 18,
    overflow: 'hidden',
    marginLeft: 2,
  },
  // Keeps the first line, since what stands first in a line never wraps.
  start: { height: 18 },
});
