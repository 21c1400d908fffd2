/*
 * Builds the card for money on its way and the rows inside it. The card takes whatever rows it is
 * given and puts dividers between them; a row lays out a title and note at the left, and an amount
 * with its worth at the right. The two don't depend on each other: they share just the stylesheet,
 * and the card never looks into its rows.
 */
import { Children, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { Press } from '@/ui/components/Press';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { roundedText } from '../data/amountText';
import { Worth } from './Worth';

/** Rows about money that is on its way into a pool or out of it. */
export function StatusCard({ title, children }: { title?: string; children: ReactNode }) {
  // `Children.toArray` drops null, undefined and booleans, so a row left out by a condition leaves
  // no stray divider. A fragment counts as one child, so rows wrapped in one get no divider
  // between them. The same goes for a component that renders null: it is still a child and gets
  // its divider.
  const theme = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}>
      {title ? (
        <Text style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}>{title}</Text>
      ) : null}
      {Children.toArray(children).flatMap((row, index) =>
        // biome-ignore lint/suspicious/noArrayIndexKey: one line is like another.
        index > 0 ? [<ItemDivider key={index} marginVertical={0} />, row] : row,
      )}
    </View>
  );
}

interface StatusRowProps {
  title: string;
  titleColor?: string;
  /** Under the title. */
  note: ReactNode;
  noteColor?: string;
  /** In billionths. */
  amount: bigint;
  /** The amount as it is shown. With three decimals at most when absent. */
  text?: string;
  /** Of USDe. REZA when absent. */
  isDollar?: boolean;
  onPress?: () => void;
}

export function StatusRow(props: StatusRowProps) {
  const { title, titleColor, note, noteColor, amount, text, isDollar, onPress } = props;
  const theme = useTheme();
  // `text` replaces the digits alone; the worth is still reckoned from `amount`, so the two must
  // agree. Without it 1_234_567_890n is rounded to 1,235 thousandths. For dollars the price is
  // fixed at 1, otherwise it is left to `Worth`.
  const content = (
    <>
      <View style={styles.texts}>
        <Text style={[Typography.semiBold17_24, { color: titleColor ?? theme.textPrimary }]}>{title}</Text>
        <Text style={[Typography.regular15_20, { color: noteColor ?? theme.textSecondary }]}>{note}</Text>
      </View>
      <View style={styles.amount}>
        <Text style={[Typography.semiBold17_24, styles.digits, { color: theme.textPrimary }]}>
          {text ?? roundedText(amount)}
          <Text style={[Typography.semiBold15_20, { color: theme.textSecondary }]}>
            {` ${isDollar ? 'USDe' : NATIVE_DISPLAY_SYMBOL}`}
          </Text>
        </Text>
        <Worth amount={amount} priceUSD={isDollar ? 1 : undefined} />
      </View>
    </>
  );
  // Without a function the row is a plain view, so it isn't announced as a button.
  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <Press role="button" onPress={onPress} style={styles.row}>
      {content}
    </Press>
  );
}

/**
 * The title's margin of -8 reaches into the first row's padding of 16, which leaves 8 between
 * them.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20 },
  title: { paddingHorizontal: 20, paddingTop: 16, marginBottom: -8 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 16,
    borderRadius: 20,
    outlineOffset: -2,
  },
  texts: { flex: 1 },
  amount: { alignItems: 'flex-end', maxWidth: '60%' },
  digits: { textAlign: 'right' },
});
