/*
 * Lays out one pressable row: avatar, name with an optional tag, shortened address and selection
 * mark. It keeps no state; the caller supplies the texts, the selection and the action.
 * `hideSelect` changes both the look and the role that is announced.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Avatar, type AvatarProps } from '../avatars/Avatar';
import { PerfText } from '../components/PerfText';
import { Press } from '../components/Press';
import { SelectionMark } from '../components/SelectionMark';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { ellipsiseAddress } from './ellipsiseAddress';

interface WalletRowProps {
  name: string;
  /** After the name. */
  tag?: ReactNode;
  /** In the form in which it is shown. */
  address: string;
  /**
   * The row sets size, theme and border width itself, so they are left out of what a caller may
   * pass.
   */
  avatar: Pick<AvatarProps, 'id' | 'hash' | 'backgroundColor' | 'isLedger' | 'knownWallets'>;
  /**
   * Has no visible or announced effect under `hideSelect`, where both the mark and the checked
   * state are dropped.
   */
  selected: boolean;
  /** Draws no tick. */
  hideSelect?: boolean;
  onPress: () => void;
  /**
   * Applied after the row's own styles, so it can override the background and the bottom margin.
   */
  style?: StyleProp<ViewStyle>;
}

/** How a wallet is listed, wherever the user picks one. */
export function WalletRow(props: WalletRowProps) {
  const { name, tag, address, avatar, selected, hideSelect, onPress, style } = props;
  const theme = useTheme();
  // A radio carries a checked state and a plain button does not, so role and state switch
  // together.
  return (
    <Press
      role={hideSelect ? 'button' : 'radio'}
      checked={hideSelect ? undefined : selected}
      onPress={onPress}
      style={[styles.row, { backgroundColor: theme.surfaceOnElevation }, style]}
    >
      <View style={[styles.avatar, { backgroundColor: theme.accent }]}>
        <Avatar {...avatar} size={46} theme={theme} borderWidth={0} />
      </View>
      <View style={styles.texts}>
        <View style={styles.nameLine}>
          <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.name, { color: theme.textPrimary }]}>
            {name}
          </Text>
          {tag}
        </View>
        <PerfText numberOfLines={1} adjustsFontSizeToFit style={[Typography.regular15_20, styles.address]}>
          {ellipsiseAddress(address)}
        </PerfText>
      </View>
      {hideSelect ? null : <SelectionMark selected={selected} />}
    </Press>
  );
}

/**
 * The avatar's frame matches the avatar's size of 46, and a radius of 23 makes it a circle.
 * `texts` takes the free width and pushes the selection mark to the far edge. The name may shrink
 * and stops at 90% of its line, so a long one is cut and leaves room for the tag.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    padding: 20,
    marginBottom: 16,
    borderRadius: 20,
  },
  avatar: { width: 46, height: 46, marginRight: 12, borderRadius: 23 },
  texts: { flexGrow: 1, flexShrink: 1, marginRight: 6 },
  nameLine: { flexDirection: 'row', alignItems: 'center', marginBottom: 2 },
  name: { flexShrink: 1, maxWidth: '90%' },
  // The same on light and dark.
  address: { color: '#838D99' },
});
