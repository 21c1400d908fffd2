/*
 * Lists the spending limits of a card account under a common title. The caller supplies the text
 * for each limit through `textOf`, and this card decides the order, the labels and which rows are
 * left out.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { ItemGroup } from '../components/ItemGroup';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { Divided } from './rows';

/**
 * The order here is the order on screen. `as const` keeps the names literal, so that `textOf`
 * accepts these names and no other string.
 */
const limits = [
  ['onetime', 'known.nuvela.limitsOneTime'],
  ['daily', 'known.nuvela.limitsDaily'],
  ['monthly', 'known.nuvela.limitsMonthly'],
] as const;

/** The new limits of a card account. One without a text has no row. */
export function LimitsCard({ textOf }: { textOf: (name: (typeof limits)[number][0]) => string | null | undefined }) {
  const theme = useTheme();
  const color = theme.textPrimary;
  // A limit with a null, undefined or empty text becomes null in the list.
  const rows = limits.map(([name, label]) => {
    const text = textOf(name);
    return text ? (
      <View key={name} role="group" aria-label={t(label)} style={styles.row}>
        <Text style={[Typography.regular15_20, { color }]}>{t(label)}</Text>
        <Text style={[Typography.regular17_24, styles.value, { color }]}>{text}</Text>
      </View>
    ) : null;
  });
  // When all of them are null, the wrapper goes too, and the group's gap of 16 leaves no blank
  // space under the title.
  return (
    <ItemGroup style={styles.group}>
      <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>{t('known.nuvela.limitsTitle')}</Text>
      {rows.some(Boolean) ? (
        <View>
          <Divided>{rows}</Divided>
        </View>
      ) : null}
    </ItemGroup>
  );
}

const styles = StyleSheet.create({
  group: { paddingHorizontal: 20, gap: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  value: { flex: 1, textAlign: 'right' },
});
