/*
 * Shows a shortened transaction id as a row that opens a sheet with three actions: view in the
 * explorer, copy the link, share the link. `TxInfo` works out the texts and links from a
 * transaction id and its owner, and `TransactionRow` does the rest from plain strings, so it
 * serves other kinds of id too. On iOS a screenshot taken while the screen is in focus also offers
 * the link for sharing.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { type TextKey, t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { isIos } from '@/platform/os';
import { onScreenshot } from '@/platform/screenCapture';
import type { TransactionId } from '@/sync/history/transactionRecords';
import type { Address } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { Press } from '@/ui/components/Press';
import { share } from '@/ui/feedback/share';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import { useCopy } from '@/ui/feedback/useCopy';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { explorerLink, transactionShareLink } from '../../data/shareLinks';

/**
 * A rejected share is logged here, so callers can start it without waiting for it or catching
 * anything.
 */
const shareLink = (title: TextKey, link: string) =>
  share({ title: t(title), link }).catch((error) => captureError(error, 'TxInfo'));

export function TxInfo({ id, owner }: { id: TransactionId; owner: Address }) {
  // Both parts of the id show up in the short form: its first six characters come from the start
  // of `lt`, its last four from the end of `hash`.
  const short = ellipsiseAddress(`${id.lt}_${id.hash}`, { start: 6, end: 4 });
  return (
    <TransactionRow
      short={short}
      message={short}
      explorer={{ text: t('txActions.view'), link: explorerLink(id) }}
      link={transactionShareLink(owner, id, useNetwork())}
    />
  );
}

interface TransactionRowProps {
  /** The id in the row, and in its sheet. */
  short: string;
  /**
   * Stands under the title in the sheet. `TxInfo` passes the same text as for the row.
   */
  message: string;
  explorer: { text: string; link: string };
  /** What is copied and shared. */
  link: string;
}

/** The id of a transaction. It leads to the explorer's page, and to the link by which others can see it. */
export function TransactionRow({ short, message, explorer, link }: TransactionRowProps) {
  const theme = useTheme();
  const copy = useCopy();
  const isFocused = useIsFocused();

  // What `onScreenshot` returns becomes the effect's cleanup, so the listener goes when the screen
  // loses focus, the link changes or the row unmounts. Without the focus check, a row lying under
  // another screen would still answer to screenshots of that one.
  useEffect(
    () => (isIos && isFocused ? onScreenshot(() => shareLink('txActions.share.transaction', link)) : undefined),
    [isFocused, link],
  );

  async function ask() {
    const entries = [
      { text: explorer.text, icon: 'external', run: () => openWithInApp(explorer.link) },
      { text: t('common.copy'), icon: 'copy', run: () => copy(link, t('common.copiedAlert')) },
      { text: t('common.share'), icon: 'share', run: () => shareLink('receive.share.title', link) },
    ] as const;
    // Texts and icons are both mapped from `entries`, which keeps them in step with the actions.
    // Cancel comes last, so its index equals the number of entries: here 3, after 0, 1 and 2.
    const chosen = await showActionSheet({
      title: t('common.tx'),
      message,
      options: [...entries.map(({ text }) => text), t('common.cancel')],
      icons: entries.map(({ icon }) => icon),
      cancelIndex: entries.length,
    });
    // Cancel gives an index past the end of `entries`, where the lookup is undefined and nothing
    // runs.
    await entries[chosen]?.run();
  }

  return (
    <Press role="button" onPress={ask} style={styles.row}>
      <View style={styles.texts}>
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{t('common.tx')}</Text>
        <Text style={[Typography.medium17_24, { color: theme.textPrimary }]}>{short}</Text>
      </View>
      <Icon name="external" size={24} color={theme.iconPrimary} />
    </Press>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
});
