/*
 * Draws the message field, its send button and a counter for long texts. The keyboard's send key
 * and the button both end in send, which hands the trimmed text to onSend and empties the field
 * only if that returns true. While isOpen is false the field can't be edited and nothing goes out,
 * but a text already typed stays.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, type TextInputInstance, View } from 'react-native';
import { t } from '@/i18n/t';
import { isWeb } from '@/platform/os';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { MAX_MESSAGE_LENGTH } from '../data/ChatSession';

/**
 * The first length that shows the counter: at 800 characters there is none, at 801 it appears.
 */
const COUNTED_FROM = 801;

interface ChatInputProps {
  /**
   * AIChatComponent closes it without a connection and while a reply streams in.
   */
  isOpen: boolean;
  placeholder?: string;
  /** Of the whole chat. */
  maxHeight?: number;
  /** Tells whether it was sent. If not, the text stays. */
  onSend: (text: string) => boolean;
  onFocus: () => void;
}

/** The text is its own state, so a typed letter draws nothing else. */
export function ChatInput({ isOpen, placeholder, maxHeight, onSend, onFocus }: ChatInputProps) {
  const theme = useTheme();
  const field = useRef<TextInputInstance>(null);
  const [text, setText] = useState('');
  // Spaces and line breaks alone don't count as a message. The counter and the maximum length go
  // by the untrimmed text.
  const canSend = isOpen && text.trim() !== '';
  const hint = placeholder ?? t('aiChat.placeholder');

  const send = () => {
    // Checked here too, because the keyboard's send key doesn't pass through the disabled button.
    if (!canSend || !onSend(text.trim())) return;
    setText('');
    field.current?.blur();
  };

  // The field's height limit is 120 unless the chat's height is given: 500 makes it 150. With
  // blurOnSubmit, the return key of this multiline field submits instead of adding a line.
  return (
    <View style={styles.box}>
      <View style={styles.bar}>
        <View style={[styles.field, { backgroundColor: theme.surfaceOnElevation, borderColor: theme.border }]}>
          <TextInput
            ref={field}
            value={text}
            onChangeText={setText}
            onSubmitEditing={send}
            onFocus={onFocus}
            editable={isOpen}
            aria-label={hint}
            placeholder={hint}
            placeholderTextColor={theme.textSecondary}
            maxLength={MAX_MESSAGE_LENGTH}
            multiline
            blurOnSubmit
            returnKeyType="send"
            style={[
              Typography.regular15_20,
              styles.input,
              { color: theme.textPrimary, maxHeight: maxHeight ? 0.3 * maxHeight : 120 },
              isWeb && inBrowser,
            ]}
          />
        </View>
        <Press
          role="button"
          label={t('common.send')}
          onPress={send}
          disabled={!canSend}
          style={[
            styles.send,
            canSend ? { backgroundColor: theme.accent } : { backgroundColor: theme.accentDisabled, opacity: 0.5 },
          ]}
          pressedStyle={{ backgroundColor: theme.accentDisabled }}
        >
          <Icon name="arrowUp" size={20} color={theme.iconUnchangeable} style={styles.turned} />
        </Press>
      </View>
      {text.length >= COUNTED_FROM ? (
        <Text style={[Typography.regular13_18, styles.counter, { color: theme.textSecondary }]}>
          {t('aiChat.characterCount', { count: text.length })}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * Browser properties that the native style types don't know, hence the cast. The field drops its
 * focus outline and grows with its content.
 */
const inBrowser = { outlineStyle: 'none', fieldSizing: 'content' } as object;

/**
 * An empty field is as high as the send button: 28 for the input, twice 7 padding and twice 1
 * border make 44.
 */
const styles = StyleSheet.create({
  box: { paddingHorizontal: 16, paddingVertical: 8 },
  bar: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  field: { flex: 1, minHeight: 44, paddingHorizontal: 16, paddingVertical: 7, borderWidth: 1, borderRadius: 20 },
  input: { minHeight: 28, paddingHorizontal: 0, paddingVertical: 4 },
  send: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  turned: { transform: [{ rotate: '90deg' }] },
  counter: { marginTop: 4, textAlign: 'right' },
});
