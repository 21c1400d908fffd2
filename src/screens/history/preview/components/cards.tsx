import { StyleSheet, Text, View } from 'react-native';
import { useDontShowComments } from '@/core/preferences/spam';
import { t } from '@/i18n/t';
import { AboutIconButton } from '@/ui/components/AboutIconButton';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useFeeFiatText } from '../../../transfer/confirm/components/amounts';
import { CommentRow, Rows } from '../../../transfer/confirm/components/rows';
import type { ShownFee } from '../data/fees';

/** Nothing without a comment, or when the user hides those of spam. */
export function CommentCard({ comment, spam }: { comment: string | null | undefined; spam: boolean }) {
  const [dontShowComments] = useDontShowComments();
  if (!comment || (spam && dontShowComments)) return null;
  return (
    <Rows>
      <CommentRow label={t('common.message')} text={comment} />
    </Rows>
  );
}

/** `fee` is null while it isn't known. */
export function FeeCard({ fee }: { fee: ShownFee | null }) {
  const theme = useTheme();
  const worth = useFeeFiatText(fee?.nanotons ?? null);
  const title = t('txPreview.blockchainFee');
  return (
    <ItemGroup style={styles.card}>
      <View role="group" aria-label={title} style={styles.texts}>
        <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{title}</Text>
        <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>
          {fee?.text ?? '...'}
          {worth ? <Text style={{ color: theme.textSecondary }}> {worth.replaceAll(' ', '\u00a0')}</Text> : null}
        </Text>
      </View>
      <AboutIconButton
        title={title}
        description={t('txPreview.blockchainFeeDescription')}
        size={24}
        style={styles.about}
      />
    </ItemGroup>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 20 },
  texts: { flex: 1 },
  about: { position: 'relative', top: 0, left: 0 },
});
