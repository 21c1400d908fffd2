/*
 * Collects a message and one reason, and posts them through the shared form. The reason has a
 * value from the start, so only the message decides whether the report can be sent.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { Card } from '@/ui/components/Card';
import { DropDownMenu, type MenuEntry } from '@/ui/feedback/ContextMenu';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { postExtensionReport, type ReportReason, reportReasons } from '../data/reviews';
import { CommentField, FeedbackForm, type FeedbackProps } from './FeedbackForm';

/** A message and a reason. */
export function ReportComponent({ url, address }: FeedbackProps) {
  const theme = useTheme();
  const [reason, setReason] = useState<ReportReason>('bug');
  const [text, setText] = useState('');

  // Built anew at each render, so the check mark follows the chosen reason. The title's key comes
  // from the value: "spam" needs a text under "report.spam", and so does each reason added to the
  // list.
  const reasons = reportReasons.map(
    (value): MenuEntry => ({
      title: t(`report.${value}`),
      icon: value === reason ? 'check' : undefined,
      onPress: () => setReason(value),
    }),
  );
  // The text goes out as typed, since `trim` only serves to keep a message of mere spaces from
  // being sent. The images are an empty list, as the comment's type requires the field.
  const post = () => postExtensionReport(url, { type: reason, address, comment: { text, images: [] } });

  return (
    <FeedbackForm kind="report" url={url} canSend={text.trim() !== ''} post={post}>
      <CommentField label={t('report.message')} value={text} onValueChange={setText} />
      <Card holdsRows>
        <DropDownMenu entries={reasons} label={t('report.reason')} showsValue style={styles.picker}>
          <View style={styles.texts}>
            <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{t('report.reason')}</Text>
            <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>{t(`report.${reason}`)}</Text>
          </View>
          <Icon name="chevronDown" size={20} color={theme.iconPrimary} />
        </DropDownMenu>
      </Card>
    </FeedbackForm>
  );
}

const styles = StyleSheet.create({
  picker: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, paddingVertical: 14, borderRadius: 20 },
  texts: { flex: 1 },
});
