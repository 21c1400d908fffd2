import { Children, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Press } from '../components/Press';
import { asWritten } from '../format/isolate';
import { SpamLabel } from '../logos/SpamLabel';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Of a shortened one, as "EQBy...aaAR". */
const ADDRESS_LENGTH = 11;
/** Of a comment, which has one line. To lay out all that a stranger can write would freeze the list. */
const MOST_LETTERS = 300;

interface TransactionItemLayoutProps {
  avatar: ReactNode;
  title: string;
  /** Such a title takes more lines before it is cut. */
  hasAmountInTitle?: boolean;
  titleColor?: string;
  spam?: boolean;
  subtitle: string;
  /** After the subtitle. A long name gives way to it, but no address: by its end it is told from look-alikes. */
  time?: string;
  comment?: string | null;
  /** Absent for a row that leads nowhere. */
  onPress?: () => void;
  onLongPress?: () => void;
  style?: StyleProp<ViewStyle>;
  /** The lines at the right. */
  children: ReactNode;
}

/** How every row of a transfer is laid out, pending or settled. */
export function TransactionItemLayout(props: TransactionItemLayoutProps) {
  const { avatar, title, titleColor, spam, subtitle, time, comment, onPress, onLongPress, style, children } = props;
  const theme = useTheme();
  const secondary = [Typography.regular15_20, { color: theme.textSecondary }];
  const [subtitleStyle, timeStyle] =
    subtitle.length > ADDRESS_LENGTH ? [styles.text, styles.whole] : [styles.whole, styles.text];
  // Line by line, so that a long amount takes no room from the address below it.
  const [first, ...others] = Children.toArray(children);
  return (
    <Press
      role="button"
      testID="transfer"
      disabled={!onPress}
      onPress={onPress}
      onLongPress={onLongPress}
      style={[styles.press, style]}
    >
      <View style={styles.row}>
        {avatar}
        <View style={styles.lines}>
          <View style={styles.line}>
            <View style={styles.start}>
              <Text
                // So many hold any amount on the narrowest phones. On the web a limit also breaks long words.
                numberOfLines={props.hasAmountInTitle ? 4 : 1}
                style={[Typography.semiBold17_24, styles.text, { color: titleColor ?? theme.textPrimary }]}
              >
                {title}
              </Text>
              {spam ? <SpamLabel /> : null}
            </View>
            <View style={styles.end}>{first}</View>
          </View>
          <View style={styles.line}>
            <View style={styles.start}>
              <Text numberOfLines={1} style={[secondary, subtitleStyle]}>
                {subtitle}
              </Text>
              {time ? <Text numberOfLines={1} style={[secondary, timeStyle]}>{`\u00a0• ${time}`}</Text> : null}
            </View>
            {others.length > 0 ? <View style={styles.end}>{others}</View> : null}
          </View>
        </View>
      </View>
      {comment ? (
        <View style={[styles.bubble, { backgroundColor: theme.border }]}>
          <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textPrimary }]}>
            {asWritten(comment.slice(0, MOST_LETTERS))}
          </Text>
        </View>
      ) : null}
    </Press>
  );
}

const styles = StyleSheet.create({
  // The list cuts off what stands beyond a row, the focus ring too.
  press: { paddingHorizontal: 16, paddingVertical: 12, outlineOffset: -2, userSelect: 'none' },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  lines: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  start: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1 },
  whole: { flexShrink: 0 },
  end: { alignItems: 'flex-end', maxWidth: '62%', gap: 2 },
  bubble: {
    alignSelf: 'flex-start',
    marginTop: 8,
    marginLeft: 56,
    maxWidth: '80%',
    borderRadius: 10,
    paddingHorizontal: 10,
    paddingVertical: 6,
  },
});
