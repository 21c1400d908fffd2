/*
 * Turns account matches that the caller has already found into rows under a heading. It does no
 * filtering of its own. Pressing a row hands back the matching entry of `recipients`, so the
 * caller gets the whole recipient and not just the account that the row displays.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { Address } from '@/ton/address';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { NuvelaAccountItem } from '../../../../card/accounts/components/NuvelaAccountItem';
import type { CardRecipient } from '../../data/cardRecipients';

interface NuvelaAccountsSearchProps {
  owner: Address;
  recipients: readonly CardRecipient[];
  onSelect: (recipient: CardRecipient) => void;
}

/** The user's spending accounts, as ready recipients under the field. */
export function NuvelaAccountsSearch({ owner, recipients, onSelect }: NuvelaAccountsSearchProps) {
  const theme = useTheme();
  // Without matches the heading goes too. The return has to stay below `useTheme`, since React
  // needs the same hooks to run on each render.
  if (recipients.length === 0) return null;

  const title = t('products.nuvela.accounts.title');
  return (
    <View role="group" aria-label={title} style={styles.section}>
      <Text role="heading" aria-level={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
        {title}
      </Text>
      {recipients.map((recipient) => (
        <NuvelaAccountItem
          key={recipient.account.id}
          owner={owner}
          account={recipient.account}
          addressDescription
          hideCardsIfEmpty
          onOpen={() => onSelect(recipient)}
          itemStyle={{ backgroundColor: theme.surfaceOnElevation }}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { marginTop: 24, gap: 8 },
});
