/*
 * Shows a collapsible card about a token, with its description as the intro and a list of facts
 * and links inside. The data comes from useTokenInfo by mint, and each entry is drawn by Item
 * according to its type.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { ItemCollapsible } from '@/ui/components/ItemCollapsible';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type TokenInfoItem, useTokenInfo } from '../data/useTokenInfo';

/** What a token is, with facts and links that unfold. Nothing for a token that the service doesn't describe. */
export function SolanaTokenInfoView({ mint }: { mint: string }) {
  const theme = useTheme();
  const info = useTokenInfo(mint);
  if (!info) return null;
  // The info may come without a description. The card then has only its title, which needs just
  // the symbol.
  const about = info.description?.description;
  // A missing list counts as an empty one, so the divider is hidden in both cases.
  const items = info.description?.items ?? [];
  // Entries are keyed by title, so two with the same title in one token's list would clash.
  return (
    <ItemCollapsible
      intro={about ? <Text style={[Typography.medium15_20, { color: theme.textSecondary }]}>{about}</Text> : null}
      title={t('common.moreAbout', { name: info.data.symbol })}
      titleStyle={Typography.semiBold17_24}
      hideDivider={items.length === 0}
      style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}
    >
      <View style={styles.items}>
        {items.map((item) => (
          <Item key={item.title} item={item} />
        ))}
      </View>
    </ItemCollapsible>
  );
}

/**
 * An entry is either a text, shown as a title over its value, or a link.
 */
function Item({ item }: { item: TokenInfoItem }) {
  const theme = useTheme();
  if (item.type === 'text') {
    return (
      <View>
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{item.title}</Text>
        <Text style={[Typography.medium15_20, { color: theme.textPrimary }]}>{item.value}</Text>
      </View>
    );
  }
  // Reached by whatever isn't a text. The early return above narrows the type, which is what makes
  // item.url available here.
  return (
    <Press role="link" onPress={() => openWithInApp(item.url)} style={styles.link}>
      <Icon name="link" size={24} color={theme.iconPrimary} />
      <Text style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}>{item.title}</Text>
      <Icon name="chevronRight" size={16} color={theme.iconPrimary} />
    </Press>
  );
}

/**
 * The title takes the free width and so pushes the chevron to the right edge. The negative offset
 * draws the focus outline inside the row.
 */
const styles = StyleSheet.create({
  card: { marginTop: 16, marginHorizontal: 16 },
  items: { gap: 16 },
  link: { flexDirection: 'row', alignItems: 'center', gap: 12, outlineOffset: -2 },
  title: { flex: 1 },
});
