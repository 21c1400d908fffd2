import { Children, Fragment, isValidElement, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ItemDivider } from '../components/ItemDivider';
import { ItemGroup } from '../components/ItemGroup';
import { asWritten } from '../format/isolate';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Draws a line between those of its children that are there. */
export function Divided({ children }: { children: ReactNode }) {
  return Children.toArray(children)
    .filter(isValidElement)
    .map((row, index) => (
      <Fragment key={row.key}>
        {index > 0 ? <ItemDivider marginHorizontal={0} /> : null}
        {row}
      </Fragment>
    ));
}

export function Rows({ children }: { children: ReactNode }) {
  return (
    <ItemGroup style={styles.group}>
      <Divided>{children}</Divided>
    </ItemGroup>
  );
}

interface RowProps {
  label: string;
  /** Stands right after the label. */
  about?: ReactNode;
  value?: ReactNode;
  /** Smaller, below the value. */
  detail?: ReactNode;
  /** Below both. */
  children?: ReactNode;
}

/** A label, and across from it what it names, or below it where there is no room. */
export function Row({ label, about, value, detail, children }: RowProps) {
  const theme = useTheme();
  return (
    <View role="group" aria-label={label} style={styles.row}>
      <View style={styles.label}>
        <Text style={[Typography.regular15_20, styles.shrinks, { color: theme.textSecondary }]}>{label}</Text>
        {about}
      </View>
      <View style={styles.values}>
        {value ? (
          <Text style={[Typography.regular17_24, styles.value, { color: theme.textPrimary }]}>{value}</Text>
        ) : null}
        {detail ? (
          <Text style={[Typography.regular15_20, styles.value, { color: theme.textSecondary }]}>{detail}</Text>
        ) : null}
        {children}
      </View>
    </View>
  );
}

interface CommentRowProps {
  label: string;
  /** Smaller, above the text, which may be so long that nobody sees what follows it. */
  origin?: ReactNode;
  text: string;
  /** Smaller, below the text. */
  detail?: ReactNode;
}

/** A comment or a whole address has the whole width: all of it is shown, however long. */
export function CommentRow({ label, origin, text, detail }: CommentRowProps) {
  const theme = useTheme();
  return (
    <View role="group" aria-label={label} style={styles.comment}>
      <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{label}</Text>
      {origin ? <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{origin}</Text> : null}
      <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>{asWritten(text)}</Text>
      {detail ? <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{detail}</Text> : null}
    </View>
  );
}

/** Follows the amount of a token that bears a well-known ticker which isn't its own. */
export function ScamMark() {
  const theme = useTheme();
  return (
    <Text>
      {'\u00a0•\u00a0'}
      <Text style={{ color: theme.accentRed }}>SCAM</Text>
    </Text>
  );
}

const styles = StyleSheet.create({
  group: { paddingHorizontal: 20 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', columnGap: 16 },
  // What stands after it takes touches on some of a value below.
  label: { maxWidth: '50%', flexDirection: 'row', alignItems: 'center', gap: 6, zIndex: 1 },
  shrinks: { flexShrink: 1 },
  values: { flexShrink: 1, alignItems: 'flex-end', marginLeft: 'auto' },
  value: { maxWidth: '100%', textAlign: 'right' },
  comment: { gap: 2 },
});
