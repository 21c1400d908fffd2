/*
 * Shows a title with a show or hide word, and below it a list that slides open. The header's press
 * flips a local `collapsed` state, which goes to the collapsible list along with the rows. That
 * state lives no longer than the component.
 */
import { type ComponentProps, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { Press } from '../components/Press';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { AnimatedChildrenCollapsible } from './AnimatedChildrenCollapsible';

/**
 * Naming `Item` here keeps the row type, so that `items` and `renderItem` have to agree.
 */
type ListProps<Item extends object> = ComponentProps<typeof AnimatedChildrenCollapsible<Item>>;

/**
 * Only these list props are open to the caller; folding, divider and style are set here, after the
 * spread.
 */
interface HiddenSectionProps<Item extends object>
  extends Pick<ListProps<Item>, 'items' | 'renderItem' | 'itemHeight' | 'limitConfig'> {
  title: string;
}

/** Rows that the user has hidden, under a title that opens them. Folded each time that it appears. */
export function HiddenSection<Item extends object>({ title, ...list }: HiddenSectionProps<Item>) {
  const theme = useTheme();
  const [collapsed, setCollapsed] = useState(true);
  return (
    <View>
      <Press role="button" expanded={!collapsed} onPress={() => setCollapsed(!collapsed)} style={styles.header}>
        <Text style={[Typography.semiBold20_28, { color: theme.textPrimary }]}>{title}</Text>
        <Text style={[Typography.medium15_20, { color: theme.accent }]}>
          {collapsed ? t('common.show') : t('common.hide')}
        </Text>
      </Press>
      <AnimatedChildrenCollapsible {...list} collapsed={collapsed} showDivider={false} style={styles.list} />
    </View>
  );
}

/**
 * The list reads `gap` from its style to work out its open height: three rows add 2 × 16 = 32.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 34,
    marginBottom: 8,
    paddingHorizontal: 16,
  },
  list: { gap: 16, paddingHorizontal: 16 },
});
