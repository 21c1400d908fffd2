/*
 * Draws a card of title and value rows. The card takes its children as they come, puts lines
 * between them and may end with a note, so what a row holds is up to the caller. A row tells an
 * unread value from a read one by undefined alone, and the fee row keeps to that by handing
 * undefined on until its amount is there.
 */
import { Children, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AboutIconButton } from '@/ui/components/AboutIconButton';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SectionCard } from '@/ui/transfer/SectionCard';
import { Worth } from '../../components/Worth';

/** Rows with a line between each two, and a note below them. */
export function FactsCard({ note, children }: { note?: string; children: ReactNode }) {
  const theme = useTheme();
  // `toArray` drops null, undefined and booleans, so a row left out by a condition leaves no stray
  // line: three children with a null in the middle make two rows and one line. A component that
  // itself draws nothing still counts as a row.
  return (
    <SectionCard>
      {Children.toArray(children).flatMap((row, index) =>
        // biome-ignore lint/suspicious/noArrayIndexKey: one line is like another.
        index > 0 ? [<ItemDivider key={index} marginHorizontal={0} marginVertical={12} />, row] : row,
      )}
      {note ? (
        <View style={[styles.note, { backgroundColor: theme.elevation }]}>
          <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{note}</Text>
        </View>
      ) : null}
    </SectionCard>
  );
}

interface FactProps {
  title: string;
  /** Explained by a button behind the title. */
  about?: { title?: string; description: string };
  /** Undefined while it is unread. */
  value: ReactNode;
  /**
   * Falls back to the primary text colour, and doesn't reach the placeholder of an unread value.
   */
  color?: string;
  /** The line under the value. */
  below?: ReactNode;
}

export function Fact({ title, about, value, color, below }: FactProps) {
  const theme = useTheme();
  return (
    <View style={styles.row}>
      <View style={styles.head}>
        <Text style={[Typography.regular15_20, styles.title, { color: theme.textSecondary }]}>{title}</Text>
        {about ? (
          <View style={styles.about}>
            <AboutIconButton title={about.title ?? title} description={about.description} />
          </View>
        ) : null}
      </View>
      <View style={styles.end}>
        {value === undefined ? (
          <UnreadAmount />
        ) : (
          <Text style={[Typography.regular17_24, styles.value, { color: color ?? theme.textPrimary }]}>{value}</Text>
        )}
        {below}
      </View>
    </View>
  );
}

/** Nanotons to their last digit, and what they are worth. */
export function Fee({ amount, ...row }: Pick<FactProps, 'title' | 'about'> & { amount: bigint | undefined }) {
  // Compared with undefined, not tested for truth: 0n is a fee that has been read, and is shown.
  const value =
    amount === undefined ? undefined : <ValueComponent value={amount} suffix={` ${NATIVE_DISPLAY_SYMBOL}`} />;
  return <Fact {...row} value={value} below={<Worth amount={amount} />} />;
}

/**
 * The value side stops at 65% of the row and the head takes the rest. The title may shrink there,
 * so a long one wraps instead of pushing the button out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  head: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1 },
  about: { width: 22, height: 20 },
  end: { alignItems: 'flex-end', maxWidth: '65%' },
  value: { textAlign: 'right' },
  note: { marginTop: 16, paddingHorizontal: 16, paddingVertical: 12, borderRadius: 12 },
});
