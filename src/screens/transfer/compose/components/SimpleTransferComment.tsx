/*
 * Draws the comment section of a transfer, with a note below the card for an error or a hint. The
 * text is held by the caller: it comes in as commentString and each change goes out through
 * setComment. Focusing the field reports COMMENT to the caller, and isActive in turn limits the
 * height of the input and allows the hint.
 */
import { StyleSheet, Text } from 'react-native';
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { ATextInput } from '@/ui/components/ATextInput';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SectionCard } from '@/ui/transfer/SectionCard';
import { SelectedInput } from '../data/selectedInput';

interface CommentProps {
  commentString: string;
  setComment: (text: string) => void;
  commentError?: string;
  /** The caller gave the message's body, which leaves no room for a comment. */
  hasPayload: boolean;
  /** The recipient is a known wallet. */
  isKnown: boolean;
  /**
   * While true, the input grows to 200 at most.
   */
  isActive: boolean;
  /** A drag that begins on the field must not open the keyboard. */
  isScrolling: boolean;
  onInputFocus: (section: SelectedInput) => void;
}

export function SimpleTransferComment(props: CommentProps) {
  const { commentString, setComment, commentError, hasPayload, isKnown, isActive, isScrolling, onInputFocus } = props;
  const theme = useTheme();
  // An error takes precedence over the hint, which shows only while the section is active and the
  // recipient isn't a known wallet. The note's text is also its key, so going from hint to error
  // mounts a new view and plays the animations again, where otherwise the words would just change
  // in place.
  const note = commentError ?? (isActive && !isKnown ? t('transfer.commentDescription') : undefined);
  return (
    <>
      <SectionCard>
        {hasPayload ? (
          <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>{t('transfer.smartContract')}</Text>
        ) : (
          <ATextInput
            label={t(isKnown ? 'transfer.commentRequired' : 'transfer.comment')}
            value={commentString}
            onValueChange={setComment}
            onFocus={() => onInputFocus(SelectedInput.COMMENT)}
            multiline
            editable={!isScrolling}
            autoCapitalize="sentences"
            lineHeight={24}
            cursorColor={theme.accent}
            style={styles.field}
            inputStyle={isActive && styles.limited}
          />
        )}
      </SectionCard>
      {note ? (
        <Animated.View key={note} entering={FadeInUp} exiting={FadeOutDown} style={styles.note} aria-live="polite">
          <Text style={[Typography.regular13_18, { color: commentError ? theme.accentRed : theme.textSecondary }]}>
            {note}
          </Text>
        </Animated.View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  // The section's place at the top shows where the focus is.
  field: { outlineWidth: 0 },
  limited: { maxHeight: 200 },
  note: { marginTop: 8, marginHorizontal: 20 },
});
