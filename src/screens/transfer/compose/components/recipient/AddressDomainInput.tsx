/*
 * Draws the field for a recipient's address or domain name, with buttons to clear it or, while it
 * is empty, to scan a code or open the address book. Typed text waits here for a short pause
 * before it is dispatched to the caller's state, whereas names and changes to a settled recipient
 * go at once. A name that is still unresolved is looked up by a hook, during which the field can't
 * be edited. If the text leads nowhere, the reason appears below after a delay.
 */
import { type Ref, useEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { after } from '@/core/calls/after';
import { t } from '@/i18n/t';
import { useIsConnectionLost } from '@/sync/blocks/useBlocksWatcher';
import { ATextInput, type ATextInputRef } from '@/ui/components/ATextInput';
import { Press } from '@/ui/components/Press';
import { ReAnimatedCircularProgress } from '@/ui/components/ReAnimatedCircularProgress';
import { WithDelay } from '@/ui/components/WithDelay';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { zoneOf } from '../../../data/domainNames';
import {
  type AddressDomainInputState,
  cleanInput,
  type InputAction,
  shortTarget,
  unresolvedName,
} from '../../data/addressInput';
import { useDomainResolution } from '../../data/useDomainResolution';

interface AddressDomainInputProps {
  state: AddressDomainInputState;
  dispatch: (action: InputAction) => void;
  /** Shown in place of the address. */
  name?: string;
  /** The text neither is a recipient nor finds one. */
  isUnknown: boolean;
  onFocus: () => void;
  onSubmit: () => void;
  onScan: () => void;
  onAddressBook: () => void;
  ref: Ref<ATextInputRef>;
}

const PAUSE_MS = 300;
/** After the last key: most texts are no recipient while they are being typed. */
const OBSTACLE_AFTER_MS = 1000;
/** With a connection only a server that doesn't answer takes so long. */
const LONG_LOOKUP_MS = 10_000;

export function AddressDomainInput(props: AddressDomainInputProps) {
  const { state, dispatch, name, isUnknown, onFocus, onSubmit, onScan, onAddressBook, ref } = props;
  const theme = useTheme();
  const isResolving = useDomainResolution(unresolvedName(state), dispatch);
  const isConnectionLost = useIsConnectionLost();

  // What was typed and not handed on yet.
  const [typed, setTyped] = useState<string | null>(null);
  // Cancels the pending pause, if there is one. The effect below reads the ref at unmount, so that
  // the latest timer is stopped and nothing is dispatched from a field that is gone.
  const stopPause = useRef<() => void>(undefined);
  useEffect(() => () => stopPause.current?.(), []);
  // Every dispatch made here goes through this. Stopping the timer first matters: otherwise a text
  // still waiting could be dispatched after a clear and come back into the field.
  const take = (action: InputAction) => {
    stopPause.current?.();
    setTyped(null);
    dispatch(action);
  };

  // The waiting text comes before the name and the state. With ?? an emptied field counts as typed
  // and stays empty, where || would bring the name back.
  const shown = typed ?? name ?? state.input;
  // Text that equals what is shown after cleaning is ignored, and a pending pause then runs on.
  // Otherwise each key restarts the pause: "a" at 0 ms and "ab" at 200 ms give one dispatch, of
  // "ab", at 500 ms. Both the new and the old text are checked for a zone, so leaving a name is as
  // immediate as entering one.
  const type = (text: string) => {
    const input = cleanInput(text);
    if (input === shown) return;
    // A name is looked up at once, and no recipient outlasts its text for even a moment.
    if (state.target !== '' || zoneOf(input) || zoneOf(shown)) return take({ type: 'input', input });
    stopPause.current?.();
    setTyped(input);
    stopPause.current = after(PAUSE_MS, () => take({ type: 'input', input }));
  };
  // Also drops text that is still waiting, as it goes through take.
  const clear = () => {
    take({ type: 'clear' });
    Keyboard.dismiss();
  };

  // Chosen by the visible text and not by the state, so the clear button is there during the pause
  // too. It also stays usable during a lookup, when the field itself is locked.
  const buttons = shown ? (
    <>
      {isResolving ? (
        <View role="progressbar" aria-label={t('common.loading')}>
          <ReAnimatedCircularProgress size={24} color={theme.iconPrimary} progress={0.8} infiniteRotate />
        </View>
      ) : null}
      <Press role="button" label={t('common.delete')} onPress={clear} hitSlop={16}>
        <Icon name="close" color={theme.iconPrimary} />
      </Press>
    </>
  ) : (
    <>
      <Press role="button" label={t('wallet.actions.scan')} onPress={onScan} hitSlop={{ left: 8, right: 8 }}>
        <Icon name="scan" color={theme.accent} />
      </Press>
      <Press role="button" label={t('common.addressBook')} onPress={onAddressBook} hitSlop={{ left: 4, right: 4 }}>
        <Icon name="addressBook" color={theme.accent} />
      </Press>
    </>
  );

  // The short address appears only when the field shows something else, such as a name. The keys
  // of the obstacles contain the text, so each change mounts a new one and starts its delay again;
  // during a lookup, losing or regaining the connection does the same, switching between 1 and 10
  // seconds.
  return (
    <>
      <View style={styles.texts}>
        <ATextInput
          ref={ref}
          label={t('common.domainOrAddress')}
          labelTextStyle={styles.label}
          floatsOnFocus
          value={shown}
          onValueChange={type}
          onFocus={onFocus}
          onSubmit={onSubmit}
          editable={!isResolving}
          multiline
          blurOnSubmit
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          returnKeyType="next"
          lineHeight={24}
          cursorColor={theme.accent}
          hideClearButton
          style={styles.field}
        />
        {state.target !== '' && (state.domain || state.suffix || name) && shown !== state.target ? (
          <Text style={[Typography.regular15_20, styles.second, { color: theme.textSecondary }]}>
            {shortTarget(state.target)}
          </Text>
        ) : null}
        {isResolving ? (
          <Obstacle
            key={`${shown} ${isConnectionLost}`}
            text={t('common.checkInternetConnection')}
            delay={isConnectionLost ? OBSTACLE_AFTER_MS : LONG_LOOKUP_MS}
          />
        ) : isUnknown && shown ? (
          <Obstacle key={shown} text={t('transfer.error.invalidAddress')} delay={OBSTACLE_AFTER_MS} />
        ) : null}
      </View>
      <View style={styles.buttons}>{buttons}</View>
    </>
  );
}

/** Why the text gives no recipient. */
function Obstacle({ text, delay }: { text: string; delay: number }) {
  const theme = useTheme();
  return (
    <WithDelay delay={delay}>
      <Animated.View entering={FadeIn} style={styles.second} aria-live="polite">
        <Text style={[Typography.regular13_18, { color: theme.accentRed }]}>{text}</Text>
      </Animated.View>
    </WithDelay>
  );
}

const styles = StyleSheet.create({
  texts: { flex: 1 },
  // The section's place at the top shows where the focus is.
  field: { outlineWidth: 0 },
  label: { fontSize: 15 },
  second: { marginTop: 4 },
  buttons: { flexDirection: 'row', alignItems: 'center', gap: 12 },
});
