/*
 * Draws a sheet of options at the bottom of the screen and turns the user's tap into a promise of
 * an index. `showActionSheet` opens the dialog and hands `choose` to the view, where a row calls
 * it with its option's index; a dismissal takes the same way with `cancelIndex`. The promise stays
 * pending until one of these happens.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import Animated, { SlideInDown } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { IconName } from '../icons/paths';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { ChoiceRow } from './ChoiceRow';
import { openDialog } from './dialogs';

export interface ActionSheetProps {
  title?: string;
  message?: string;
  options: readonly string[];
  /** One for each option, where they have any. */
  icons?: readonly (IconName | undefined)[];
  /** A tap outside and the back key choose it. Without it only the options close the sheet. */
  cancelIndex?: number;
  /**
   * Only changes how the row is drawn; it is chosen and answered like the others.
   */
  destructiveIndex?: number;
  /** For sheets of the lock screen itself. */
  overLock?: boolean;
}

/** Lets the user choose one of the options, and gives its index. */
export function showActionSheet({ overLock, ...props }: ActionSheetProps): Promise<number> {
  const { title, message, options, cancelIndex } = props;
  return new Promise((resolve) => {
    // `dialog` is declared further down, which works because this runs only on a tap or a
    // dismissal, after `openDialog` has returned.
    const choose = (index: number) => {
      // Only the call that really closes the dialog gives an answer, so a second quick tap is
      // ignored.
      if (dialog.close()) resolve(index);
    };
    const dialog = openDialog({
      label: title ?? message ?? options.join(', '),
      view: <ActionSheet {...props} onChoose={choose} />,
      onDismiss: cancelIndex === undefined ? undefined : () => choose(cancelIndex),
      overLock,
    });
  });
}

interface SheetViewProps extends ActionSheetProps {
  onChoose: (index: number) => void;
}

function ActionSheet({ title, message, options, icons, cancelIndex, destructiveIndex, onChoose }: SheetViewProps) {
  const theme = useTheme();
  // Added to the padding inside the sheet: its background reaches the edge of the screen while the
  // last row stays clear of the system's bar.
  const { bottom } = useSafeAreaInsets();
  // Takes the index in `options`, not the place on the sheet, so that icon, colour and answer
  // still belong together when the cancel row is moved to the end.
  const row = (index: number) => (
    <ChoiceRow
      key={index}
      role="button"
      title={options[index]!}
      icon={icons?.[index]}
      isDestructive={index === destructiveIndex}
      onPress={() => onChoose(index)}
    />
  );
  // Mapped to indexes before filtering, so they keep their meaning: four options with a
  // `cancelIndex` of 1 give 0, 2, 3, and row 1 follows below the line. Without a `cancelIndex` all
  // of them stay.
  const choices = options.map((_, index) => index).filter((index) => index !== cancelIndex);

  return (
    <Animated.View
      entering={SlideInDown.duration(220)}
      style={[styles.sheet, { backgroundColor: theme.elevation, paddingBottom: bottom + 8 }]}
    >
      <ScrollView style={styles.scroller}>
        {title || message ? (
          <View style={styles.texts}>
            {title ? (
              <Text role="heading" style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
                {title}
              </Text>
            ) : null}
            {message ? <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{message}</Text> : null}
          </View>
        ) : null}
        {choices.map(row)}
        {cancelIndex === undefined ? null : (
          <>
            <View style={[styles.line, { backgroundColor: theme.divider }]} />
            {row(cancelIndex)}
          </>
        )}
      </ScrollView>
    </Animated.View>
  );
}

/**
 * The automatic top margin pushes the sheet down to the bottom edge. The scroller is only as tall
 * as its rows, and shrinks and scrolls once the sheet reaches 90% of the height.
 */
const styles = StyleSheet.create({
  sheet: {
    marginTop: 'auto',
    width: '100%',
    maxWidth: 560,
    maxHeight: '90%',
    alignSelf: 'center',
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    paddingTop: 8,
  },
  scroller: { flexGrow: 0, flexShrink: 1 },
  texts: { paddingHorizontal: 20, paddingTop: 12, paddingBottom: 8, gap: 4 },
  line: { height: StyleSheet.hairlineWidth, marginVertical: 4 },
});
