/*
 * Shows one titled value of an order as a row that is plain, copies on a press, or opens a sheet
 * of actions for an order id. The props pick between the three: without `copyMessage` and
 * `isTransactionInfo` there is nothing to press, and `copyMessage` wins when both are given. The
 * sheet gets its copy action passed in, because the hook behind it can only be called in the
 * component.
 */
import { StyleSheet, Text, View } from 'react-native';
import { captureError } from '@/core/log';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { Tag } from '@/ui/assets/Tag';
import { Press } from '@/ui/components/Press';
import { share } from '@/ui/feedback/share';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import { useCopy } from '@/ui/feedback/useCopy';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface OrderInfoRichProps {
  title: string;
  value: string;
  tag?: string;
  /**
   * Left out, it looks the same as 'light': only 'medium' gets the semi-bold style.
   */
  valueType?: 'medium' | 'light';
  /** With it a press copies the value, and says this. */
  copyMessage?: string;
  /** The value is an order's id, and a press offers what can be done with it. */
  isTransactionInfo?: boolean;
}

/** A detail of an order, below its title. */
export function OrderInfoRich({ title, value, tag, valueType, copyMessage, isTransactionInfo }: OrderInfoRichProps) {
  const theme = useTheme();
  const copy = useCopy();
  const valueStyle = valueType === 'medium' ? Typography.semiBold20_28 : Typography.regular17_24;
  const texts = (
    <View style={styles.texts}>
      <Text style={[Typography.medium15_20, { color: theme.textSecondary }]}>{title}</Text>
      <View style={styles.valueLine}>
        <Text style={[valueStyle, styles.value, { color: theme.textPrimary }]}>{withFirmHyphens(value)}</Text>
        {tag ? <Tag tag={tag.toUpperCase()} theme={theme} /> : null}
      </View>
    </View>
  );
  if (!isTransactionInfo && !copyMessage) return <View style={styles.row}>{texts}</View>;

  const press = () =>
    copyMessage ? copy(value, copyMessage) : offerOrderActions(value, () => copy(value, t('common.copiedAlert')));
  return (
    <Press role="button" onPress={press} style={styles.row}>
      {texts}
      <Icon name={copyMessage ? 'copy' : 'external'} size={copyMessage ? 16 : 20} color={theme.iconPrimary} />
    </Press>
  );
}

async function offerOrderActions(id: string, copy: () => void): Promise<void> {
  // `encodeURIComponent` throws on a lone surrogate. `toWellFormed` replaces such a one first, so
  // even a damaged id gives a link.
  const link = settings.CHANGELLY_TRANSACTION_URL + encodeURIComponent(id.toWellFormed());
  const title = t('common.tx');
  // The choice comes back as an index into this list: 0 cancels, and 1 to 3 match the checks
  // below. Moving an entry means changing those numbers too.
  const options = [t('common.cancel'), t('common.viewIn', { name: 'Changelly' }), t('common.copy'), t('common.share')];
  const choice = await showActionSheet({ title, message: id, options, cancelIndex: 0 });
  if (choice === 1) await openWithInApp(link);
  if (choice === 2) copy();
  // A share that fails is logged and goes no further, so it doesn't reject the whole action.
  if (choice === 3) await share({ title, link }).catch((error) => captureError(error, 'OrderInfoRich:share'));
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 20 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  valueLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  value: { flexShrink: 1, minWidth: 0 },
});
