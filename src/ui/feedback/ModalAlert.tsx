/*
 * Keeps a single alert that is driven by calls instead of by rendering. The provider creates one
 * handle, shares it through context and mounts the `DialogHost` that draws it. Showing an alert
 * updates the dialog if it is still open and opens another otherwise. Each showing gets a number,
 * and its buttons close the dialog only while that number is the latest.
 */
import { Image } from 'expo-image';
import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { RoundButton } from '../components/RoundButton';
import type { RoundButtonDisplay } from '../components/roundButtonDisplays';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { DialogHost } from './DialogHost';
import { type DialogHandle, openDialog } from './dialogs';
import { floating } from './floating';

interface ModalAlertButton {
  /**
   * The title of the button and its React key, so the buttons of one alert need different texts.
   */
  text: string;
  display: RoundButtonDisplay;
  /** One of the two at most. The alert stays open until `action` has succeeded. */
  onPress?: () => void;
  /**
   * Wins over `onPress` if both are given. Its result is ignored, and if it rejects, the alert
   * stays open.
   */
  action?: () => Promise<unknown>;
}

export interface ModalAlertProps {
  /** Address of a picture. */
  icon?: string;
  title?: string;
  subtitle?: string;
  message?: string;
  content?: ReactNode;
  buttons?: readonly ModalAlertButton[];
}

export interface ModalAlertHandle {
  /** Opens the alert, or gives the open one this content. */
  showWithProps(props: ModalAlertProps): void;
  /** Fulfilled when the alert has gone. */
  hide(): Promise<void>;
  /** Takes it away at once. */
  clear(): void;
}

/**
 * Shaped like a ref, so callers read `current` when they need the handle.
 */
const ModalAlertContext = createContext<{ readonly current: ModalAlertHandle } | null>(null);

export function useModalAlert() {
  const holder = use(ModalAlertContext);
  if (!holder) throw new Error('useModalAlert must be used within a ModalAlertProvider');
  return holder;
}

/** Holds the app's one styled alert, and draws everything that lies above the screens. */
export function ModalAlertProvider({ children }: { children: ReactNode }) {
  const [holder] = useState(() => ({ current: createModalAlert() }));
  // Returns `clear` as the cleanup without calling it: when the provider unmounts, the alert goes
  // without a fade. Dialogs live in a module-wide list and would otherwise stay there.
  useEffect(() => holder.current.clear, [holder]);
  return (
    <ModalAlertContext value={holder}>
      <DialogHost />
      {children}
    </ModalAlertContext>
  );
}

function createModalAlert(): ModalAlertHandle {
  // Keeps the last handle even after its dialog has closed. That is harmless, because a closed
  // handle answers false to `update` and `close`.
  let dialog: DialogHandle | undefined;
  let latest = 0;
  return {
    showWithProps(props) {
      // If alert 1 still runs an action when alert 2 is shown, `latest` is 2, so the `close` of
      // alert 1 compares 1 with 2 and answers false without touching the dialog.
      const key = ++latest;
      // An action of an earlier alert may still run. Its end must not close this one.
      const close = () => key === latest && dialog?.close() === true;
      // The new `key` makes React mount the alert afresh, so no state of the earlier alert's
      // buttons carries over into this one.
      const view = <ModalAlert key={key} {...props} close={close} />;
      // `onDismiss` is always set, so a tap outside or the back key closes any alert, and no
      // button's callback runs then.
      const content = { label: props.title ?? props.message ?? '', view, onDismiss: close };
      // `update` also answers false while the old alert is fading out. The new one then opens as a
      // dialog of its own, and the old one finishes its fade.
      if (!dialog?.update(content)) dialog = openDialog(content);
    },
    // Waits for `gone` even if something else has already closed the alert, so the caller
    // continues only after the fade. With no alert ever shown there is nothing to wait for.
    async hide() {
      dialog?.close();
      await dialog?.gone;
    },
    // Removing also fulfils `gone`, so a pending `hide` doesn't hang.
    clear: () => dialog?.remove(),
  };
}

interface ModalAlertViewProps extends ModalAlertProps {
  /** Answers whether the alert was still open. */
  close: () => boolean;
}

/**
 * For a plain button, `close` comes first and its answer decides whether `onPress` runs, so a
 * second press during the fade does nothing. For a button with an `action` the order is reversed:
 * the action must be fulfilled before `close` is called.
 */
function ModalAlert({ icon, title, subtitle, message, content, buttons, close }: ModalAlertViewProps) {
  const theme = useTheme();
  const text = { color: theme.textPrimary };
  return (
    <View style={[styles.card, floating(theme), { backgroundColor: theme.backgroundPrimary }]}>
      {icon ? (
        <View style={[styles.badge, { backgroundColor: theme.backgroundPrimary }]}>
          <Image source={icon} style={styles.picture} />
        </View>
      ) : null}
      {title ? (
        <Text role="heading" numberOfLines={2} style={[Typography.semiBold17_24, styles.title, text]}>
          {title}
        </Text>
      ) : null}
      {subtitle ? <Text style={[Typography.regular15_20, styles.text, text]}>{subtitle}</Text> : null}
      {message ? (
        <Text style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}>{message}</Text>
      ) : null}
      {content}
      {buttons?.length ? (
        <View style={styles.buttons}>
          {buttons.map(({ text: label, display, onPress, action }) => (
            <RoundButton
              key={label}
              title={label}
              display={display}
              onPress={action ? undefined : () => close() && onPress?.()}
              action={action && (() => action().then(close))}
              style={styles.button}
            />
          ))}
        </View>
      ) : null}
    </View>
  );
}

/**
 * The badge overlaps the card's top edge: 20 of padding less 46 puts its top 26 above the card,
 * about half of its 54. The picture of 52 inside leaves a rim 1 wide in the card's colour.
 */
const styles = StyleSheet.create({
  card: { margin: 'auto', width: 340, maxWidth: '90%', borderRadius: 20, padding: 20, alignItems: 'center' },
  badge: {
    marginTop: -46,
    width: 54,
    height: 54,
    borderRadius: 27,
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { width: 52, height: 52, borderRadius: 26 },
  title: { marginTop: 16, marginBottom: 8, ...centredText },
  text: { marginBottom: 8, ...centredText },
  buttons: { alignSelf: 'stretch', flexDirection: 'row', gap: 16, marginTop: 8 },
  button: { flex: 1 },
});
