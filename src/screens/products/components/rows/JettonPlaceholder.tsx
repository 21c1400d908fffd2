import { StyleSheet, Text, View } from 'react-native';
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
  const theme = useTheme();
  const copyText = useCopy();
  const wallet = item.hint.walletAddress.address;
  const copy = () => copyText(wallet, addressCopiedText());
  const bar = (width: number) => <View style={[styles.bar, { width, backgroundColor: theme.divider }]} />;
  return (
    <JettonFrame item={item} role="button" onPress={copy}>
      <View style={[styles.row, { backgroundColor: theme.surfaceOnBg }, item.itemStyle]}>
        <View style={[styles.circle, { backgroundColor: theme.divider }]}>
          <LoadingIndicator simple />
        </View>
        <View style={styles.texts}>
          {bar(100)}
          <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            {ellipsiseAddress(wallet, { start: 6, end: 6 })}
          </Text>
        </View>
        <View style={styles.end}>
          {bar(80)}
          {bar(56)}
        </View>
      </View>
    </JettonFrame>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, height: ASSET_ITEM_HEIGHT, paddingHorizontal: 20 },
  circle: { width: 46, height: 46, borderRadius: 23, alignItems: 'center', justifyContent: 'center' },
  texts: { flexGrow: 1, flexShrink: 1, gap: 6 },
  end: { alignItems: 'flex-end', gap: 10 },
  bar: { height: 14, borderRadius: 7 },
});
