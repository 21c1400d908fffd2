/*
 * Fetches the wallet's earlier review, fills the fields with it, and posts what the user makes of
 * it. Until the first answer the form lies under a cover and out of reach, so nothing typed can be
 * overwritten by the earlier text. Failed fetches are tried again, so the cover stays for as long
 * as the service gives no answer.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeOut } from 'react-native-reanimated';
import { backoff } from '@/core/calls/backoff';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { outOfReach } from '@/ui/components/outOfReach';
import { Spinner } from '@/ui/components/Spinner';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { type ExtensionReview, fetchExtensionReview, postExtensionReview } from '../data/reviews';
import { CommentField, FeedbackForm, type FeedbackProps } from './FeedbackForm';
import { StarRating } from './StarRating';

/** Stars and a comment. It opens with what the wallet has said before. */
export function ReviewComponent({ url, address }: FeedbackProps) {
  const theme = useTheme();
  // True from the first render, before the effect has even run, so the empty form is never open to
  // input.
  const [isLoading, setLoading] = useState(true);
  // With 0, which means no stars, the button stays disabled.
  const [rating, setRating] = useState(0);
  const [text, setText] = useState('');

  useEffect(() => {
    const gone = new AbortController();
    // Null means that the wallet has said nothing yet, and the form opens empty. A review without
    // a comment fills only the stars.
    const fill = (earlier: ExtensionReview | null) => {
      setRating(earlier?.rating ?? 0);
      setText(earlier?.comment?.text ?? '');
      setLoading(false);
    };
    // What is sent takes the earlier one's place, so the user has to see that first. Only the screen's end makes it fail.
    backoff('review', () => fetchExtensionReview(address, url), { signal: gone.signal }).then(fill, () => {});
    // Runs for another address or app as well, and ends the tries for the earlier one.
    return () => gone.abort();
  }, [address, url]);

  // An empty text is sent as no comment at all. Clearing the field thus drops the earlier comment
  // and keeps the stars.
  const post = () => postExtensionReview(url, { rating, address, comment: text ? { text, images: [] } : null });

  return (
    <View style={styles.fill}>
      <View style={styles.fill} {...outOfReach(isLoading)}>
        <FeedbackForm kind="review" url={url} canSend={rating >= 1} post={post}>
          <StarRating rating={rating} onSet={setRating} />
          <CommentField label={t('review.review')} value={text} onValueChange={setText} />
        </FeedbackForm>
      </View>
      {isLoading ? (
        <Animated.View
          exiting={FadeOut.duration(300)}
          style={[styles.cover, { backgroundColor: isIos ? theme.elevation : theme.backgroundPrimary }]}
        >
          <Spinner size="large" color={theme.accent} />
          <LoadingNote />
        </Animated.View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  cover: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 16 },
});
