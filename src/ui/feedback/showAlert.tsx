import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n/t';
import { RoundButton } from '../components/RoundButton';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { openDialog } from './dialogs';
import { floating } from './floating';

export interface AlertButton {
  text: string;
  style?: 'cancel' | 'destructive';
  onPress?: () => void;
}

interface AlertOptions {
  /** Lets a tap outside and the back key close the alert, and runs then. */
  onDismiss?: () => void;
  /** For alerts of the lock screen itself. */
  overLock?: boolean;
}

/**
 * A question or a notice above everything. Exactly one of its buttons answers it; without any there is "OK". Gives a
 * function that takes it away unanswered, for a notice that is no longer true, and says whether it was still there.
 */
export function showAlert(
  title: string,
  message?: string,
  buttons: readonly AlertButton[] = [{ text: t('common.ok') }],
  { onDismiss, overLock }: AlertOptions = {},
): () => boolean {
  const answer = (run?: () => void) => () => {
    if (dialog.close()) run?.();
  };
  const answers = buttons.map((button) => ({ ...button, onPress: answer(button.onPress) }));
  const dialog = openDialog({
    label: title,
    view: <AlertCard title={title} message={message} buttons={answers} />,
    onDismiss: onDismiss && answer(onDismiss),
    overLock,
  });
  return dialog.close;
}

interface AlertCardProps {
  title: string;
  message?: string;
  buttons: readonly AlertButton[];
}

function AlertCard({ title, message, buttons }: AlertCardProps) {
  const theme = useTheme();
  // On a dialog the scheme's own background can't be told from the card.
  const quiet = { backgroundColor: theme.surfaceOnElevation, borderColor: theme.surfaceOnElevation };
  const longest = useWindowDimensions().width < 360 ? 8 : 12;
  const isRow = buttons.length === 2 && buttons.every(({ text }) => text.length <= longest);
  return (
    <View style={[styles.card, floating(theme), { backgroundColor: theme.elevation }]}>
      <ScrollView style={styles.scroller} contentContainerStyle={styles.texts}>
        <Text role="heading" style={[Typography.semiBold17_24, styles.text, { color: theme.textPrimary }]}>
          {title}
        </Text>
        {message ? (
          <Text style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}>{message}</Text>
        ) : null}
      </ScrollView>
      <View style={[styles.buttons, isRow && styles.row]}>
        {buttons.map(({ text, style, onPress }) => (
          <RoundButton
            key={text}
            title={text}
            display={style === 'destructive' ? 'danger_zone' : style === 'cancel' ? 'secondary' : 'default'}
            onPress={onPress}
            style={[style === 'destructive' && quiet, isRow && styles.share]}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { margin: 'auto', width: 320, maxWidth: '88%', maxHeight: '90%', borderRadius: 20, padding: 20, gap: 20 },
  scroller: { flexGrow: 0, flexShrink: 1 },
  texts: { gap: 8 },
  text: centredText,
  buttons: { gap: 8 },
  row: { flexDirection: 'row' },
  share: { flex: 1 },
});
