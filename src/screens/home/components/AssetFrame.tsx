/*
 * Frames the screen of one asset: a header with the back button, the title row and the price, then
 * the children in the space that is left. The frame doesn't scroll, so the header stays put and
 * the children bring their own list.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ScamLabel } from '@/ui/assets/ScamLabel';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { VerifiedIcon } from '@/ui/icons/VerifiedIcon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface AssetFrameProps {
  /**
   * While it is empty no verified mark is drawn. Otherwise the mark shows unless isVerified is
   * passed as false, and isScam adds its label without taking the mark away.
   */
  symbol: string;
  /** False for what only calls itself by a known name. */
  isVerified?: boolean;
  /** It imitates a well-known one. */
  isScam?: boolean;
  /** Of one whole unit, below the title. */
  price: ReactNode;
  children: ReactNode;
}

/** The screen of one asset, with its title. */
export function AssetFrame({ symbol, isVerified = true, isScam, price, children }: AssetFrameProps) {
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  const { top } = useSafeAreaInsets();
  useStatusBarOnFocus();
  return (
    <View style={[styles.screen, { paddingTop: top, backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader
        onBackPressed={goBack}
        titleComponent={
          <>
            <View style={styles.title}>
              <Text
                role="heading"
                numberOfLines={1}
                style={[Typography.semiBold17_24, styles.symbol, { color: theme.textPrimary }]}
              >
                {symbol}
              </Text>
              {symbol && isVerified ? <VerifiedIcon size={20} /> : null}
              {isScam ? <ScamLabel /> : null}
            </View>
            {price}
          </>
        }
        style={styles.header}
      />
      {children}
    </View>
  );
}

/**
 * Only the symbol may shrink. A long one is cut to its single line, while the icon and the label
 * beside it keep their size.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  title: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6, maxWidth: '70%' },
  symbol: { flexShrink: 1 },
});
