/*
 * Draws a small rounded tag with a wallet's contract version. For v5R1 it lays a gradient behind
 * the label and writes W5 in white; another version shows its own value in the secondary text
 * colour on the plain background.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { WalletVersions } from '@/ton/wallets/versions';
import { centredLine } from '../theme/centredLine';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Which contract a wallet has. The newest one stands out. */
export function VersionTag({ version }: { version: WalletVersions }) {
  const theme = useTheme();
  // Gradient, text colour and label all hang on this one test, so they change together.
  const isW5 = version === WalletVersions.v5R1;
  return (
    <View style={[styles.tag, { backgroundColor: theme.divider }]}>
      {isW5 ? (
        <Svg width={37} height={20} style={styles.gradient}>
          <Defs>
            <LinearGradient id="w5" x1="0" y1="1" x2="1" y2="0">
              <Stop offset="0" stopColor="#F54927" />
              <Stop offset="1" stopColor="#FAA046" />
            </LinearGradient>
          </Defs>
          <Rect width={37} height={20} fill="url(#w5)" />
        </Svg>
      ) : null}
      <Text style={[Typography.medium13_18, centredLine, { color: isW5 ? theme.white : theme.textSecondary }]}>
        {isW5 ? 'W5' : version}
      </Text>
    </View>
  );
}

/**
 * The gradient is taken out of the layout and has a fixed size of 37 by 20, as high as the tag.
 * `overflow` clips it to the rounded corners. A label that made the tag wider than 37 would leave
 * the plain background showing on the right.
 */
const styles = StyleSheet.create({
  tag: {
    top: 1,
    height: 20,
    marginLeft: 8,
    paddingHorizontal: 8,
    borderRadius: 20,
    justifyContent: 'center',
    overflow: 'hidden',
  },
  gradient: { position: 'absolute', left: 0, top: 0 },
});
