import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { endOfDomain } from '@/core/links/domains';
import { t } from '@/i18n/t';
import { ItemGroup } from '../components/ItemGroup';
import { WImage } from '../components/WImage';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

interface RequesterRowProps {
  /** The wallet's own words. */
  title: string;
  /** As the other side calls itself. */
  name?: string;
  /** What else it says. */
  message?: string;
  /** The picture that it has chosen. */
  image?: string;
  /** On the wallet's own knowledge. Without one, a note says whose words these are. */
  domain?: string;
  /** On top of the picture. */
  badge?: ReactNode;
}

/**
 * Who asks for something. What the other side says is never the title. It ends in the domain or the note, which it is too
 * short to push away.
 */
export function RequesterRow({ title, name, message, image, domain, badge }: RequesterRowProps) {
  const theme = useTheme();
  const secondary = [Typography.regular15_20, { color: theme.textSecondary }];
  return (
    <View style={styles.row}>
      <View>
        <WImage src={image} width={46} height={46} borderRadius={12} />
        {badge}
      </View>
      <View style={styles.fill}>
        <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>{title}</Text>
        {name ? (
          <Text numberOfLines={2} style={secondary}>
            {name}
          </Text>
        ) : null}
        {message ? (
          <Text numberOfLines={3} style={secondary}>
            {message}
          </Text>
        ) : null}
        {domain ? (
          <View style={styles.line}>
            <Icon name="browser" size={16} color={theme.textSecondary} />
            <Text style={[secondary, styles.shrinks]}>{endOfDomain(domain)}</Text>
          </View>
        ) : (
          <Text style={secondary}>{t('transfer.requesterText')}</Text>
        )}
      </View>
    </View>
  );
}

/** The same as the first card of a request. */
export const Requester = (props: ComponentProps<typeof RequesterRow>) => (
  <ItemGroup style={styles.card}>
    <RequesterRow {...props} />
  </ItemGroup>
);

const styles = StyleSheet.create({
  card: { paddingHorizontal: 20 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  fill: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  // However long its words are.
  shrinks: { flexShrink: 1, minWidth: 0 },
});
