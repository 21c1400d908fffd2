import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ASSET_ITEM_HEIGHT } from '../components/assetItemHeight';
import { PerfText } from '../components/PerfText';
import type { Theme } from '../theme/palettes';
import { Typography } from '../theme/typography';

interface AssetRowProps {
  /** 46 in size. */
  icon: ReactNode;
  name: string;
  /** A name that is too long is cut in its middle: others differ from it only at the end. */
  keepsEnd?: boolean;
  /** After the name. */
  marks?: ReactNode;
  subtitle?: ReactNode;
  /** At the right. */
  end?: ReactNode;
  theme: Theme;
  style?: StyleProp<ViewStyle>;
}

/** How every row of an asset is laid out. */
export function AssetRow({ icon, name, keepsEnd, marks, subtitle, end, theme, style }: AssetRowProps) {
  return (
    <View style={[styles.row, { backgroundColor: theme.surfaceOnBg }, style]}>
      {icon}
      <View style={styles.texts}>
        <View style={styles.nameLine}>
          <PerfText
            numberOfLines={1}
            ellipsizeMode={keepsEnd ? 'middle' : 'tail'}
            style={[Typography.semiBold17_24, styles.name, { color: theme.textPrimary }]}
          >
            {name}
          </PerfText>
          {marks}
        </View>
        {subtitle}
      </View>
      {end}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: ASSET_ITEM_HEIGHT,
    paddingHorizontal: 20,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minWidth: 64 },
  nameLine: { flexDirection: 'row', alignItems: 'center' },
  name: { flexShrink: 1 },
});
