/*
 * Shows what an operation on a card account does. A jetton top-up draws nothing, a top-up in the
 * native coin gets one row with its amount, and what remains is taken as a change of limits, with
 * a row for each limit that is set. The kind of the target contract decides only the unit of those
 * limits.
 */
import { StyleSheet, Text, View } from 'react-native';
import { fromBnWithDecimals } from '@/core/money/amounts';
import { t } from '@/i18n/t';
import type { ContractInfo } from '@/sync/parties/contractInfo';
import { toNano } from '@/ton/coins';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CommentRow, Divided, Rows } from '../../transfer/confirm/components/rows';
import type { NuvelaOp } from '../data/nuvelaOp';

/**
 * The order here is that of the rows. `as const` keeps the names literal, so that they can index
 * the operation and the translations.
 */
const limits = [
  ['onetime', 'known.nuvela.limitsOneTime'],
  ['daily', 'known.nuvela.limitsDaily'],
  ['monthly', 'known.nuvela.limitsMonthly'],
] as const;

/** What a card account is topped up with, or its new limits. */
export function NuvelaOpView({ op, targetKind }: { op: NuvelaOp; targetKind?: ContractInfo['kind'] }) {
  const theme = useTheme();
  if (op.type === 'jettonTopUp') return null;
  if (op.type === 'topUp') {
    return (
      <Rows>
        <CommentRow label={t('known.nuvela.topUpTitle')} text={`${op.amount} ${NATIVE_DISPLAY_SYMBOL}`} />
      </Rows>
    );
  }

  const isOfTokens = targetKind === 'jetton-card';
  // `toNano` turns the limit back into raw units of nine decimals, which are then read with the
  // decimals of the card's own currency. "0.1" is 100000000 units: 100 USDT with six decimals, but
  // 0.1 of the native coin with nine.
  const [decimals, symbol] = isOfTokens ? [6, 'USDT'] : [9, NATIVE_DISPLAY_SYMBOL];
  const color = theme.textPrimary;
  const rows = limits.map(([name, label]) => {
    // An unset limit leaves a null in the list, so the list's length says nothing. That is why
    // `some` decides below whether the box is drawn; the title stays either way.
    const limit = op[name];
    return limit ? (
      <View key={name} role="group" aria-label={t(label)} style={styles.row}>
        <Text style={[Typography.regular15_20, { color }]}>{t(label)}</Text>
        <Text style={[Typography.regular17_24, styles.value, { color }]}>
          {`${fromBnWithDecimals(toNano(limit), decimals)} ${symbol}`}
        </Text>
      </View>
    ) : null;
  });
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
