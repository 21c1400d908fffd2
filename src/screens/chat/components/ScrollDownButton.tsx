/*
 * A round button for jumping to the end of the chat, which widens into a pill with a spinner while
 * an answer streams in. It does no scrolling itself: the press goes to `onPress`, and whoever
 * renders it decides when it is there.
 */
import { StyleSheet } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { Spinner } from '@/ui/components/Spinner';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** Floats above the input, also when that has grown. */
export function ScrollDownButton({ isStreaming, onPress }: { isStreaming: boolean; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Animated.View entering={FadeIn} style={styles.place}>
      <Press
        role="button"
        label={t('aiChat.scrollDown')}
        onPress={onPress}
        style={[styles.pill, { backgroundColor: theme.accent }]}
        pressedStyle={{ backgroundColor: theme.accentDisabled }}
      >
        <Icon name="arrowDown" color={theme.iconUnchangeable} />
        {isStreaming ? <Spinner size="small" color={theme.iconUnchangeable} /> : null}
      </Press>
    </Animated.View>
  );
}

/**
 * The place is absolute, so the button takes no room in the layout and is measured from its
 * parent's lower right corner.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', right: 16, bottom: 28 },
  pill: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 10, borderRadius: 22 },
});
