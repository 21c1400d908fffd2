/*
 * Draws an address as text and decides what touching it does. By default the text sits in a
 * context menu whose first entry copies; with the menu disabled it becomes either a row that
 * copies when pressed or a plain row. The same props travel down to the text component, which
 * draws one shortened text or the whole address in two halves. What is copied is settled apart
 * from what is drawn, so shortening does not affect the copy.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextProps, type TextStyle, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { PerfText } from '../components/PerfText';
import { Press } from '../components/Press';
import { ContextMenu, type MenuEntry } from '../feedback/ContextMenu';
import type { ToastProps } from '../feedback/toastStack';
import { useCopy } from '../feedback/useCopy';
import { Icon } from '../icons/Icon';
import type { Theme } from '../theme/palettes';
import { type EllipsisOptions, ellipsiseAddress } from './ellipsiseAddress';
import { type AddressNameType, addressCopiedText, getAddressName } from './getAddressName';

export interface AddressViewProps {
  /** Copied and shared in place of the shown text. */
  value?: string;
  /** The short form; without it the whole address is shown on two lines. */
  ellipsize?: boolean | EllipsisOptions;
  textStyle?: StyleProp<TextStyle>;
  textProps?: TextProps;
  style?: StyleProp<ViewStyle>;
  /**
   * While this is unset, `copyOnPress` and `withCopyIcon` have no effect, because the menu branch
   * returns before either is read.
   */
  disableContextMenu?: boolean;
  /** Without the menu, a tap copies. */
  copyOnPress?: boolean;
  withCopyIcon?: boolean;
  copyToastProps?: Partial<ToastProps>;
  addressNameType?: AddressNameType;
  /** Behind the address while the menu is open. */
  previewBackgroundColor?: string;
}

interface Props extends AddressViewProps {
  /** In the form in which it is shown. */
  shown: string;
  theme: Theme;
  shortStyle: TextStyle;
  longStyle: TextStyle;
  /** What the menu offers besides copying. */
  entries?: readonly MenuEntry[];
}

/** An address that copies itself or opens a menu. */
export function AddressView(props: Props) {
  const { shown, value, style, disableContextMenu, copyOnPress, withCopyIcon, entries = [] } = props;
  const { theme, copyToastProps, addressNameType, previewBackgroundColor } = props;
  const copyText = useCopy();
  // An empty `value` counts as absent and `shown` is copied instead. Either way the text is the
  // full one, not the ellipsised form.
  const copy = () => copyText(value || shown, addressCopiedText(addressNameType), copyToastProps);

  if (!disableContextMenu) {
    return (
      <ContextMenu
        label={getAddressName(addressNameType)}
        entries={[{ title: t('common.copy'), icon: isIos ? 'copy' : undefined, onPress: copy }, ...entries]}
        previewBackgroundColor={previewBackgroundColor ?? theme.transparent}
        style={style}
      >
        <AddressText {...props} />
      </ContextMenu>
    );
  }
  const content: ReactNode = (
    <>
      <AddressText {...props} />
      {withCopyIcon ? <Icon name="copy" size={12} color={theme.iconPrimary} /> : null}
    </>
  );
  if (!copyOnPress) return <View style={[styles.row, style]}>{content}</View>;
  return (
    <Press
      role="button"
      label={`${getAddressName(addressNameType)}: ${shownText(props)}`}
      onPress={copy}
      style={[styles.row, style]}
    >
      {content}
    </Press>
  );
}

/**
 * `true` is turned into undefined so that the default lengths apply, 10 characters at the head and
 * 6 at the tail. An options object is passed on as it is.
 */
const shownText = ({ shown, ellipsize }: Props) =>
  ellipsize ? ellipsiseAddress(shown, ellipsize === true ? undefined : ellipsize) : shown;

function AddressText(props: Props) {
  const { shown, theme, ellipsize, shortStyle, longStyle, textStyle, textProps } = props;
  // `textProps` is spread after these and after `style`, so a caller can override them; a `style`
  // inside `textProps` would replace the whole style, whereas `textStyle` only adds to it.
  const common = { selectable: false, ellipsizeMode: 'middle' } as const;
  // Later entries win, so `textStyle` can change even the theme's colour.
  const styleOf = (own: TextStyle) => [styles.text, own, { color: theme.textPrimary }, textStyle];
  if (ellipsize) {
    return (
      <PerfText {...common} style={[styles.figures, styleOf(shortStyle)]} {...textProps}>
        {shownText(props)}
      </PerfText>
    );
  }
  // An odd length puts the extra character on the second line: 9 characters split into 4 and 5, 48
  // into 24 and 24.
  const middle = Math.floor(shown.length / 2);
  const line = (half: string) => (
    <PerfText {...common} numberOfLines={1} style={styleOf(longStyle)} {...textProps}>
      {half}
    </PerfText>
  );
  // The label holds the whole address, since each of the two texts inside has just a half.
  return (
    <View aria-label={shown} style={styles.lines}>
      {line(shown.slice(0, middle))}
      {line(shown.slice(middle))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  lines: { flexShrink: 1 },
  text: { textAlign: 'center', flexShrink: 1 },
  figures: { fontVariant: ['tabular-nums'] },
});
