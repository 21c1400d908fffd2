import { StyleSheet } from 'react-native';
import { useDontShowComments } from '@/core/preferences/spam';
import { t } from '@/i18n/t';
import { ItemGroup } from '@/ui/components/ItemGroup';
import type { Fee } from '@/ui/format/amountTexts';
import { useFeeFiatText } from '@/ui/transfer/amounts';
import { FeeLine } from '@/ui/transfer/FeeLine';
import { CommentRow, Rows } from '@/ui/transfer/rows';

/**
 * Nothing without a comment, or when the user hides those of spam. It stands below the parties: a stranger's lines could read
 * like theirs, and push them out of sight.
 */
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
export function FeeCard({ fee }: { fee: Fee | null }) {
  const worth = useFeeFiatText(fee);
  return (
    <ItemGroup style={styles.card}>
      <FeeLine fee={fee} worth={worth.replaceAll(' ', '\u00a0')} />
    </ItemGroup>
  );
}

const styles = StyleSheet.create({ card: { paddingHorizontal: 20 } });
