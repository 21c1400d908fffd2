/*
 * Sets an avatar, one or two lines of text and an optional end piece side by side in a
 * `ShrinkingRow`. It looks nothing up about names or spam: the callers decide what to call
 * somebody and pass the finished texts.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Address } from '@/ton/address';
import { SpamLabel } from '@/ui/logos/SpamLabel';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ShrinkingRow } from '../../components/ShrinkingRow';
import { ContactAvatar } from './ContactAvatar';

interface PartyRowProps {
  /**
   * May be undefined. The avatar is then drawn with an empty id, and the row keeps its layout.
   */
  address: Address | undefined;
  title: string;
  subtitle?: string;
  isSpam?: boolean;
  onPress: () => void;
  /** Stands at the end. */
  children?: ReactNode;
}

/** Somebody in a list. */
export function PartyRow({ address, title, subtitle, isSpam, onPress, children }: PartyRowProps) {
  const theme = useTheme();
  // A long title is cut at its end, the subtitle in its middle, so that both ends of an address
  // stay readable.
  return (
    <ShrinkingRow role="button" onPress={onPress} style={styles.row}>
      <ContactAvatar address={address} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}>
            {title}
          </Text>
          {isSpam ? <SpamLabel /> : null}
        </View>
        {subtitle ? (
          <Text
            numberOfLines={1}
            ellipsizeMode="middle"
            style={[Typography.regular15_20, { color: theme.textSecondary }]}
          >
            {subtitle}
          </Text>
        ) : null}
      </View>
      {children}
    </ShrinkingRow>
  );
}

/**
 * `texts` takes the width left over, which pushes the children to the end. Only the title shrinks,
 * so a long name makes room for the spam label.
 */
const styles = StyleSheet.create({
  row: { paddingVertical: 10 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1 },
});
