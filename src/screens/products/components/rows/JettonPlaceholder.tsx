import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { addressCopiedText } from '@/ui/addresses/getAddressName';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { useCopy } from '@/ui/feedback/useCopy';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { JettonFrame, type JettonProductItemProps } from './JettonFrame';

/** Stands in for a jetton's row until everything for it has been read. A tap copies the address of the jetton wallet. */
export function JettonPlaceholder(item: JettonProductItemProps) {
  const copyText = useCopy();
  const wallet = item.hint.walletAddress.address;
  // Copies the whole address, although the row shows just six characters from either end.
  const copy = () => copyText(wallet, addressCopiedText());
  return (
    <JettonFrame item={item} role="button" onPress={copy}>
      <PlaceholderRow subtitle={ellipsiseAddress(wallet, { start: 6, end: 6 })} style={item.itemStyle} />
    </JettonFrame>
  );
}

/** A token's row with grey bars where its texts go. */
export function PlaceholderRow({ subtitle, style }: { subtitle?: string; style?: StyleProp<ViewStyle> }) {
  // A missing or empty `subtitle` gives a second bar, 64 wide, in place of the text. `style` comes
  // last, so a caller can replace the surface colour.
  const theme = useTheme();
  const bar = (width: number) => <View style={[styles.bar, { width, backgroundColor: theme.divider }]} />;
  return (
    <View style={[styles.row, { backgroundColor: theme.surfaceOnBg }, style]}>
      <View style={[styles.circle, { backgroundColor: theme.divider }]}>
        <LoadingIndicator simple />
      </View>
      <View style={styles.texts}>
        {bar(100)}
        {subtitle ? (
          <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            {subtitle}
          </Text>
        ) : (
          bar(64)
        )}
      </View>
      <View style={styles.end}>
        {bar(80)}
        {bar(56)}
      </View>
    </View>
  );
}

/**
 * The circle is as large as the 46 point icon in `JettonRow`, so the picture keeps its size when
 * the real row comes in.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, height: ASSET_ITEM_HEIGHT, paddingHorizontal: 20 },
  circle: { width: 46, height: 46, borderRadius: 23, alignItems: 'center', justifyContent: 'center' },
  texts: { flexGrow: 1, flexShrink: 1, gap: 6 },
  end: { alignItems: 'flex-end', gap: 10 },
  bar: { height: 14, borderRadius: 7 },
});
