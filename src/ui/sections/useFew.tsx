import { type ReactNode, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n/t';
import { Press } from '../components/Press';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

const SHOWN_MORE = 10;

/**
 * For what strangers can put on a screen in any number, while the wallet's money stands below it. Gives the first few, and what
 * shows more of them.
 */
export function useFew<Item>(all: readonly Item[], atFirst = 3): [few: Item[], more: ReactNode] {
  const theme = useTheme();
  const [limit, setLimit] = useState(atFirst);
  if (limit > atFirst && all.length <= atFirst) setLimit(atFirst);
  const more =
    all.length > limit ? (
      <Press role="button" onPress={() => setLimit(limit + SHOWN_MORE)} style={styles.more}>
        <Text style={[Typography.medium15_20, { color: theme.accent }]}>
          {t('common.showMore')} ({all.length - limit})
        </Text>
      </Press>
    ) : null;
  return [all.slice(0, limit), more];
}

const styles = StyleSheet.create({ more: { alignSelf: 'center' } });
