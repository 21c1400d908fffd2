/*
 * Lays out a header row 44 high, with one optional control at each end and the title between them.
 * The title has a layer of its own over the whole row, so the widths of the controls don't move
 * it. Handlers bring the standard buttons; without them the caller's own elements are drawn.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { BackButton } from './BackButton';
import { CloseButton } from './CloseButton';
import { PerfText } from './PerfText';

export interface HeaderRowProps {
  /**
   * Stays on one line and may shrink to 70% of its size to fit. Left out when empty.
   */
  title?: string;
  /** Drawn in place of the title. */
  titleComponent?: ReactNode;
  /**
   * Comes after `textColor`, so a colour in here wins.
   */
  titleStyle?: StyleProp<TextStyle>;
  textColor?: string;
  /** Draws a back button, which wins over `leftButton`. */
  onBackPressed?: () => void;
  leftButton?: ReactNode;
  /** Draws a close button, which wins over `rightButton`. */
  onClosePressed?: () => void;
  closeButtonStyle?: StyleProp<ViewStyle>;
  /**
   * Placed as it is: the margin of 16 at the end belongs to the close button alone.
   */
  rightButton?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A screen's header alone. Its title stays in the middle, whatever stands at the ends. */
export function HeaderRow(props: HeaderRowProps) {
  const theme = useTheme();
  const { title, titleComponent, titleStyle, textColor, onBackPressed, onClosePressed, closeButtonStyle } = props;
  return (
    <View style={[styles.box, props.style]}>
      <View style={styles.row}>
        <View style={styles.title}>
          {titleComponent ??
            (title ? (
              <PerfText
                role="heading"
                numberOfLines={1}
                adjustsFontSizeToFit
                minimumFontScale={0.7}
                style={[Typography.semiBold17_24, styles.text, { color: textColor ?? theme.textPrimary }, titleStyle]}
              >
                {title}
              </PerfText>
            ) : null)}
        </View>
        {onBackPressed ? <BackButton onPress={onBackPressed} /> : props.leftButton}
        <View style={styles.spacer} />
        {onClosePressed ? (
          <CloseButton onPress={onClosePressed} style={[styles.close, closeButtonStyle]} />
        ) : (
          props.rightButton
        )}
      </View>
    </View>
  );
}

/**
 * `box-none` lets presses through the title's layer where it is empty. The spacer takes the free
 * width and so keeps the right control at the end even when there is no left one.
 */
const styles = StyleSheet.create({
  box: { width: '100%' },
  row: { flexDirection: 'row', alignItems: 'center', height: 44, marginTop: 14 },
  title: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  text: { maxWidth: '60%', textAlign: 'center' },
  spacer: { flexGrow: 1, pointerEvents: 'none' },
  close: { marginRight: 16 },
});
