/*
 * Draws a row of stars as a radio group and reports the rating that a press leads to, while the
 * caller keeps the value.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';

/**
 * Both the values and the count: the third star is labelled "3 / 5".
 */
const stars = [1, 2, 3, 4, 5];

/** A rating of 0 is none. The first star goes out again when it is the only one. */
export function StarRating({ rating, onSet }: { rating: number; onSet: (rating: number) => void }) {
  // At a rating of 3 the stars 1 to 3 are coloured, but only the third is checked, as a radio
  // group has one choice. Pressing the first then gives 1, and pressing it again gives 0.
  const theme = useTheme();
  return (
    <View role="radiogroup" aria-label={t('review.rating')} style={styles.row}>
      {stars.map((star) => (
        <Press
          key={star}
          role="radio"
          label={`${star} / ${stars.length}`}
          checked={star === rating}
          onPress={() => onSet(star === 1 && rating === 1 ? 0 : star)}
          style={styles.star}
          pressedStyle={styles.pressed}
        >
          <Icon name="star" size={44} color={rating >= star ? theme.accent : theme.divider} isFilled />
        </Press>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', marginBottom: 8 },
  star: { padding: 4, borderRadius: 12 },
  pressed: { opacity: 0.3 },
});
