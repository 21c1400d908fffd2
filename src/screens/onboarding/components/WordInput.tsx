/*
 * Draws one numbered field whose text belongs to the parent: changes go up through `setValue` and
 * come back as `value`. The field itself keeps only the mark for a wrong word. Leaving the field
 * with a word that isn't in the list sets the mark, as does return when nothing matches; a new
 * value clears it. Return otherwise hands the first matching word to `onSubmit`, and the parent
 * decides where the focus goes.
 */
import { memo, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type HostInstance, StyleSheet, Text, TextInput, type TextInputInstance, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { isIos } from '@/platform/os';
import { useShake } from '@/ui/components/useShake';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { matchesOf, normalize, wordsTrie } from '../data/wordsTrie';
import { focusInPlace, pasteOnOneLine } from './wordField';

/** Where the words that iOS shows above its keyboard come from. */
export const SUGGESTIONS_ID = 'suggestions';

export interface WordInputRef {
  focus(): void;
}

interface WordInputProps {
  /** From 0. */
  index: number;
  value: string;
  /**
   * The text can be more than a word: a pasted phrase arrives here as a whole, and the parent
   * spreads it.
   */
  setValue: (index: number, text: string) => void;
  onFocus: (index: number) => void;
  /** Takes a word of the list. */
  onSubmit: (index: number, word: string) => void;
  /** The row, to find out where it is. */
  innerRef?: Ref<HostInstance>;
  autoFocus?: boolean;
  ref?: Ref<WordInputRef>;
}

/** One word of a recovery phrase. Return completes it. */
export const WordInput = memo(function WordInput({
  index,
  value,
  setValue,
  onFocus,
  onSubmit,
  innerRef,
  autoFocus,
  ref,
}: WordInputProps) {
  const theme = useTheme();
  const input = useRef<TextInputInstance>(null);
  const [shakes, shake] = useShake();
  const [isWrong, setWrong] = useState(false);
  // The value that the mark was made for. Comparing during the render clears the mark before
  // anything is drawn; an effect would first show the new text in the old red.
  const [judged, setJudged] = useState(value);
  if (judged !== value) {
    setJudged(value);
    setWrong(false);
  }

  // The parent gets `focus` and nothing else of the input. It goes through `focusInPlace`, so that
  // in a browser the list alone does the scrolling.
  useImperativeHandle(ref, () => ({ focus: () => focusInPlace(input.current) }));
  // Runs once after mounting. What `pasteOnOneLine` returns is the clean-up, which on the web
  // takes the paste listener off again.
  useEffect(() => (input.current ? pasteOnOneLine(input.current) : undefined), []);

  const submit = () => {
    // The first match wins: "act" stays "act" although "action" begins with it too. Blanks alone
    // match nothing, so return on an empty field shakes it and goes no further.
    const word = matchesOf(value)[0];
    if (word) return onSubmit(index, word);
    shake();
    setWrong(true);
  };

  return (
    <View ref={innerRef}>
      <Animated.View style={shakes}>
        <TextInput
          ref={input}
          value={value}
          onChangeText={(text) => setValue(index, text)}
          onFocus={() => onFocus(index)}
          onBlur={() => {
            const word = normalize(value);
            // An empty field isn't wrong, so passing through fields that are still to be filled
            // leaves them unmarked.
            setWrong(word !== '' && !wordsTrie.contains(word));
          }}
          onSubmitEditing={submit}
          aria-label={`${index + 1}`}
          aria-invalid={isWrong}
          autoFocus={autoFocus}
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          spellCheck={false}
          textContentType="none"
          importantForAutofill="no"
          // Android's own plain keyboard for text that it should not learn.
          keyboardType={isIos ? 'ascii-capable' : 'visible-password'}
          returnKeyType="next"
          blurOnSubmit={false}
          inputAccessoryViewID={isIos ? SUGGESTIONS_ID : undefined}
          cursorColor={theme.accent}
          selectionColor={isIos ? theme.accent : undefined}
          style={[
            styles.input,
            { color: isWrong ? theme.accentRed : theme.textPrimary, backgroundColor: theme.surfaceOnElevation },
            { outlineColor: theme.accent },
          ]}
        />
        <Text
          aria-hidden
          style={[Typography.regular17_24, styles.number, { color: isWrong ? theme.accentRed : theme.textSecondary }]}
        >
          {index + 1}:
        </Text>
      </Animated.View>
    </View>
  );
});

const styles = StyleSheet.create({
  input: { height: 52, borderRadius: 16, paddingVertical: 0, paddingLeft: 52, paddingRight: 16, fontSize: 17 },
  // Lies on the field, which takes its taps.
  number: { position: 'absolute', left: 16, top: 14, pointerEvents: 'none' },
});
