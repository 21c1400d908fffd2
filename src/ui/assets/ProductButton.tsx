/*
 * Lays out a pressable row: a picture, a line with name and value, a line with subtitle and worth,
 * and a selection mark if the row can be chosen. The type of `value` steers the right side: a
 * bigint is formatted and coloured by its sign, a string is shown as it stands. The whole props
 * object goes on to `ProductIcon`, which settles what picture to draw unless the caller brings a
 * finished one.
 */
import type { ComponentType, ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, useWindowDimensions, View, type ViewStyle } from 'react-native';
import type { Picture } from '@/platform/picture';
import { Press } from '../components/Press';
import { SelectionMark } from '../components/SelectionMark';
import { WImage } from '../components/WImage';
import { isolateSuffix } from '../format/isolate';
import { PriceComponent } from '../format/PriceComponent';
import { ValueComponent } from '../format/ValueComponent';
import { VerifiedIcon } from '../icons/VerifiedIcon';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/**
 * The circles' radii are derived from it, so they stay round if it changes.
 */
export const PRODUCT_ICON_SIZE = 46;

interface IconProps {
  width: number;
  height: number;
  color: string;
}

export interface ProductButtonProps {
  name: string;
  subtitle?: string | null;
  /** Drawn in a circle of the accent colour, unless there is an `image`. */
  icon?: ComponentType<IconProps>;
  /**
   * Spread last, so it wins over the standard size and the white colour that `icon` is given.
   */
  iconProps?: Partial<IconProps>;
  iconViewStyle?: StyleProp<ViewStyle>;
  image?: string | null;
  /** Shown without an `image`. */
  requireSource?: Picture;
  blurhash?: string | null;
  /** The picture is a rounded square, as those of web apps are. */
  extension?: boolean;
  /** Takes the place of all the above. */
  iconComponent?: ReactNode;
  known?: boolean;
  /** An amount without a `symbol` is in nanotons, and gets its worth below it. */
  value?: bigint | string | null;
  /**
   * Counts only for a bigint `value`; a string is never reformatted.
   */
  decimals?: number;
  symbol?: string;
  /**
   * Gives the row the role of a checkbox and shows the mark. The row keeps no state of its own:
   * the caller has to change `isSelected` when it is pressed.
   */
  selectable?: boolean;
  isSelected?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** A row with a picture, one or two lines of text and perhaps a value. */
export function ProductButton(props: ProductButtonProps) {
  const { name, subtitle, known, value, decimals, symbol, selectable, isSelected = false, style } = props;
  const theme = useTheme();
  const { fontScale } = useWindowDimensions();
  // `0n` is falsy, so an amount of zero becomes null and neither it nor its worth is shown. A
  // negative amount such as `-5n` passes and gets the red colour. Strings become null here too and
  // have their own branch below.
  const amount = typeof value === 'bigint' && value ? value : null;

  return (
    <Press
      role={selectable ? 'checkbox' : 'button'}
      checked={selectable ? isSelected : undefined}
      onPress={props.onPress}
      onLongPress={props.onLongPress}
      pressedStyle={null}
      style={[styles.row, { backgroundColor: theme.surfaceOnBg }, fontScale > 1 && styles.roomy, style]}
    >
      <View style={styles.icon}>
        {props.iconComponent ?? <ProductIcon {...props} />}
        {known ? <VerifiedIcon size={16} style={styles.known} /> : null}
      </View>
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.shrinks, { color: theme.textPrimary }]}>
            {name}
          </Text>
          {amount ? (
            <Text style={[Typography.semiBold17_24, { color: amount > 0 ? theme.accentGreen : theme.accentRed }]}>
              <ValueComponent value={amount} decimals={decimals} centFontStyle={styles.faint} />
              {symbol ? <Text style={styles.faint}>{isolateSuffix('', ` ${symbol}`)[1]}</Text> : null}
            </Text>
          ) : null}
          {typeof value === 'string' && value ? (
            <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>{value}</Text>
          ) : null}
        </View>
        <View style={styles.line}>
          {subtitle ? (
            <Text numberOfLines={1} style={[Typography.regular15_20, styles.shrinks, { color: theme.textSecondary }]}>
              {subtitle}
            </Text>
          ) : null}
          {amount && !symbol ? (
            <PriceComponent
              amount={amount}
              theme={theme}
              style={styles.worth}
              textStyle={[Typography.regular15_20, { color: theme.textSecondary }]}
            />
          ) : null}
        </View>
      </View>
      {selectable ? <SelectionMark selected={isSelected} /> : null}
    </Press>
  );
}

/**
 * An `image` wins over `icon`. Only where there is an `icon` and no `image` is the accent disc
 * drawn; every other case goes to `WImage`, also when just `requireSource` is given.
 */
function ProductIcon({
  icon: Icon,
  iconProps,
  iconViewStyle,
  image,
  requireSource,
  blurhash,
  extension,
}: ProductButtonProps) {
  const theme = useTheme();
  const size = { width: PRODUCT_ICON_SIZE, height: PRODUCT_ICON_SIZE };
  if (Icon && !image) {
    return (
      <View style={[styles.icon, styles.circle, { backgroundColor: theme.accent }, iconViewStyle]}>
        <Icon {...size} color={theme.white} {...iconProps} />
      </View>
    );
  }
  // Half of 46 is 23, which makes a circle; 8 only rounds the corners.
  const borderRadius = extension ? 8 : PRODUCT_ICON_SIZE / 2;
  return <WImage {...size} src={image} requireSource={requireSource} blurhash={blurhash} borderRadius={borderRadius} />;
}

/**
 * `shrinks` lets a long name or subtitle give way to what stands at its right. `worth` needs its
 * automatic left margin because `space-between` would put it at the left when there is no subtitle
 * to hold that side.
 */
const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: 12, padding: 20, borderRadius: 20 },
  roomy: { minHeight: 62 },
  icon: { width: PRODUCT_ICON_SIZE, height: PRODUCT_ICON_SIZE },
  circle: { borderRadius: PRODUCT_ICON_SIZE / 2, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  known: { position: 'absolute', top: -1, right: -4 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 16 },
  shrinks: { flexShrink: 1 },
  faint: { opacity: 0.5 },
  worth: {
    marginLeft: 'auto',
    height: 'auto',
    paddingHorizontal: 0,
    paddingVertical: 0,
    backgroundColor: 'transparent',
  },
});
