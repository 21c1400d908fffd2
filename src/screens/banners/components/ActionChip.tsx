/*
 * Draws a small rounded label from an optional icon, a text and an optional chevron. All colours
 * come from the caller, so that one chip fits plain and gradient banners.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/ui/icons/Icon';
import { Typography } from '@/ui/theme/typography';

interface ActionChipProps {
  text: string;
  color: string;
  backgroundColor: string;
  /**
   * Drawn before the text as given; `color` isn't passed on to it.
   */
  icon?: ReactNode;
  hasChevron?: boolean;
}

/** Names what a tap on its banner does. It isn't pressed by itself, and isn't there without a text. */
export const ActionChip = ({ text, color, backgroundColor, icon, hasChevron }: ActionChipProps) =>
  text ? (
    <View style={[styles.chip, { backgroundColor }]}>
      {icon}
      <Text numberOfLines={2} style={[Typography.medium15_20, styles.text, { color }]}>
        {text}
      </Text>
      {hasChevron ? <Icon name="chevronRight" size={14} color={color} style={styles.chevron} /> : null}
    </View>
  ) : null;

/**
 * The text alone may shrink, so a long one wraps within the banner's width and the chevron keeps
 * its size.
 */
const styles = StyleSheet.create({
  chip: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 16,
  },
  text: { flexShrink: 1 },
  chevron: { flexShrink: 0, marginRight: -2 },
});
