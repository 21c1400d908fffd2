/*
 * Lets the user enter a recovery phrase, one field for a word. The words, the number of the
 * focused field and the suggestions live in a phrase entry that is created once here; typing,
 * picking a suggestion and focusing a field go through it, and the component redraws from what it
 * publishes. Return or a picked suggestion stores a word and moves to the next field. From the
 * last field, or from the button, the words are normalised and checked, which ends in an alert, in
 * `onComplete`, or in closing the flow when the app already has the wallets.
 */
import { createRef, useState } from 'react';
import { InputAccessoryView, Keyboard, KeyboardAvoidingView, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid, isIos } from '@/platform/os';
import { useShownSecrets } from '@/security/lock/shownSecrets';
import { useLongAbsence } from '@/security/lock/useLongAbsence';
import { Heading } from '@/ui/components/Heading';
import { RoundButton } from '@/ui/components/RoundButton';
import { useAction } from '@/ui/components/useAction';
import { useObservable } from '@/ui/feedback/observable';
import { showAlert } from '@/ui/feedback/showAlert';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { isRecoveryPhrase } from '../data/isRecoveryPhrase';
import { missingWallets } from '../data/missingWallets';
import { createPhraseEntry, WORD_COUNT } from '../data/phraseEntry';
import { normalize } from '../data/wordsTrie';
import { AutocompleteView } from './AutocompleteView';
import { useRowInSight } from './useRowInSight';
import { SUGGESTIONS_ID, WordInput, type WordInputRef } from './WordInput';

interface WalletWordsProps {
  /** What a long absence at a later step has left of the phrase. */
  wordsLeft?: readonly string[];
  /** Takes the words of a valid phrase, joined by single blanks. */
  onComplete: (phrase: string) => void;
}

/** Takes a recovery phrase word by word, or pasted as a whole. */
export function WalletWordsComponent({ wordsLeft, onComplete }: WalletWordsProps) {
  const { bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  const network = useNetwork();
  const theme = useTheme();
  useShownSecrets();
  const [isChecking, run] = useAction();
  // Made on the first render alone, so a `wordsLeft` that changes later has no effect on what is
  // in the fields.
  const [phrase] = useState(() => createPhraseEntry(wordsLeft));
  const { words, focused, suggestions } = useObservable(phrase.entry);
  // One ref for a field, kept over redraws so that `setText` and `submit` can move the focus by
  // number.
  const [fields] = useState(() => words.map(() => createRef<WordInputRef>()));
  // `focused` counts from 0, so this is true from the 22nd field on. The list then scrolls to its
  // very end, which brings the button into sight along with the last fields.
  const { list, content, row, onLayout, show, keyboardHeight } = useRowInSight({ isNearEnd: focused > 20 });
  const [isShortened, setShortened] = useState(wordsLeft !== undefined);
  // `removeFirst` answers false when there was nothing to remove. Then neither the note nor the
  // scrolling is due, and the keyboard stays as it is.
  useLongAbsence(() => {
    if (!phrase.removeFirst()) return;
    setShortened(true);
    // The note and the empty fields are at the top.
    Keyboard.dismiss();
    list.current?.scrollTo({ y: 0, animated: false });
  });

  // True means that the text was a whole phrase and has been spread over the fields. The entry
  // then has the last field in hand, and the real focus has to follow it there.
  const setText = (index: number, text: string) => {
    if (phrase.setText(index, text)) fields[WORD_COUNT - 1]?.current?.focus();
  };

  // `show` only counts up a request; the scrolling happens in an effect after the redraw, when
  // `row` has moved to the field that `phrase.focus` chose. Focusing the same field again is a new
  // request too.
  const takeFocus = (index: number) => {
    phrase.focus(index);
    show();
  };

  // Reads the entry itself, not `words` of this render: `submit` stores the last word and starts
  // the check in the same go, before a redraw could bring that word here.
  const check = async () => {
    const entered = phrase.entry.get().words.map(normalize);
    if (!(await isRecoveryPhrase(entered))) return sayIncorrect();
    // One missing wallet is enough to go on: if the app has the v5R1 wallet of the phrase but not
    // the v4R2 one, the list has one item and `onComplete` gets the phrase.
    const missing = await missingWallets(entered, network);
    if (missing.length > 0) onComplete(entered.join(' '));
    else closeWhenOnTop(navigation.base);
  };

  // Also serves the suggestions, so a tap on one does the same as return: on index 23 it starts
  // the check, on index 4 it focuses index 5.
  const submit = (index: number, word: string) => {
    phrase.setWord(index, word);
    if (index === WORD_COUNT - 1) run(check);
    else fields[index + 1]?.current?.focus();
  };

  const bar = <AutocompleteView suggestions={suggestions} onSelected={(word) => submit(focused, word)} />;
  // Below the list an iPhone's keyboard covers what is there, but for the part that the screen keeps free anyway.
  const paddingBottom = isIos ? (keyboardHeight ? keyboardHeight - 32 : bottom) : 16;
  return (
    <KeyboardAvoidingView
      behavior="padding"
      enabled={isAndroid}
      // The keyboard lies over the safe area too.
      keyboardVerticalOffset={-bottom}
      style={styles.fill}
    >
      <Animated.ScrollView
        ref={list}
        onLayout={onLayout}
        keyboardShouldPersistTaps="always"
        keyboardDismissMode="none"
        style={styles.fill}
      >
        <View ref={content} style={[styles.content, { paddingBottom }]}>
          <Heading title={t('import.title')} text={t('import.subtitle')} style={styles.heading} />
          {isShortened ? (
            <Text style={[Typography.regular15_20, styles.note, { color: theme.textPrimary }]}>
              {t('import.firstRemoved')}
            </Text>
          ) : null}
          {words.map((word, index) => (
            <WordInput
              // biome-ignore lint/suspicious/noArrayIndexKey: a field is its number.
              key={index}
              ref={fields[index]}
              innerRef={index === focused ? row : undefined}
              index={index}
              value={word}
              setValue={setText}
              onFocus={takeFocus}
              onSubmit={submit}
            />
          ))}
          <RoundButton
            title={t('common.continue')}
            loading={isChecking}
            onPress={() => run(check)}
            style={styles.button}
          />
        </View>
      </Animated.ScrollView>
      {isIos ? (
        <InputAccessoryView nativeID={SUGGESTIONS_ID}>{bar}</InputAccessoryView>
      ) : (
        <View style={{ paddingBottom: bottom }}>{bar}</View>
      )}
    </KeyboardAvoidingView>
  );
}

const sayIncorrect = () => showAlert(t('errors.incorrectWords.title'), t('errors.incorrectWords.message'));

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { paddingTop: 16, paddingHorizontal: 16, gap: 8 },
  heading: { marginBottom: 16 },
  note: { ...centredText, marginBottom: 16 },
  button: { marginTop: 16 },
});
