/*
 * Draws a controlled text field with its label, suffixes, clear button and error. Typed text goes
 * out through `onValueChange` and stays only if the caller hands it back as `value`; the clear
 * button and `setText` take the same way. The one state kept here is whether the field counts as
 * focused, which drives the web's focus ring, the clear button and, on request, the label. The row
 * ties this together: the `FieldSight` callback gets it on focus, and a blur is judged against it.
 */
import { memo, type ReactNode, type Ref, use, useImperativeHandle, useRef, useState } from 'react';
import {
  type HostInstance,
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextInputInstance,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import Animated, { Easing, FadeIn, FadeInUp, FadeOutDown, LinearTransition } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { isIos, isWeb } from '@/platform/os';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { FloatingLabel, useFloatingLabel } from './FloatingLabel';
import { focusStaysIn, keepCaret, leavesFocusAlone } from './fieldFocus';
import { Press } from './Press';
import { FieldSight } from './useFieldInSight';

export interface ATextInputRef {
  focus(): void;
  blur(): void;
  /** Reports the text as if the user had typed it. */
  setText(text: string): void;
}

/**
 * These reach the text input unchanged. They are spread before the props that the component sets
 * itself, so they can't replace its handlers or styles.
 */
type PassedOn = Pick<
  TextInputProps,
  | 'textAlign'
  | 'autoFocus'
  | 'autoCapitalize'
  | 'autoCorrect'
  | 'keyboardType'
  | 'returnKeyType'
  | 'autoComplete'
  | 'multiline'
  | 'blurOnSubmit'
  | 'editable'
  | 'maxLength'
  | 'inputMode'
  | 'textContentType'
  | 'onStartShouldSetResponder'
  | 'selectTextOnFocus'
  | 'onKeyPress'
>;

interface ATextInputProps extends PassedOn {
  value?: string;
  /**
   * The caller has to store the text and pass it back, changed or not. Clearing arrives here too,
   * as an empty string.
   */
  onValueChange?: (text: string) => void;
  /** Lies in the empty field and floats above the text. */
  label?: string;
  /** The label rises as soon as the field has the focus. */
  floatsOnFocus?: boolean;
  /** What a screen reader calls a field without a label. */
  name?: string;
  /** Shown in the empty field when it has no label. */
  placeholder?: string;
  /** The field's number among those of its screen, handed to the three callbacks. */
  index?: number;
  onFocus?: (index?: number) => void;
  onBlur?: (index?: number) => void;
  onSubmit?: (index?: number) => void;
  /**
   * An empty string counts as no error, and the line below the row goes away.
   */
  error?: string;
  /** Follows the typed text. */
  inputSuffix?: string;
  /** Stands at the end of the row. */
  suffix?: string;
  suffixStyle?: StyleProp<TextStyle>;
  /**
   * Without this the button shows while the field counts as focused and holds text.
   */
  hideClearButton?: boolean;
  /** Takes the clear button's place. */
  actionButtonRight?: { component: ReactNode };
  style?: StyleProp<ViewStyle>;
  /**
   * Applied last, so it wins over `fontSize`, `fontWeight`, `lineHeight` and the theme's colour.
   */
  inputStyle?: StyleProp<TextStyle>;
  labelStyle?: StyleProp<ViewStyle>;
  labelTextStyle?: StyleProp<TextStyle>;
  fontSize?: number;
  lineHeight?: number;
  fontWeight?: TextStyle['fontWeight'];
  textAlignVertical?: TextStyle['textAlignVertical'];
  /**
   * Outside iOS it colours the selection as well; there the selection is translucent black without
   * it.
   */
  cursorColor?: string;
  /**
   * Points at the line that holds the text and both suffixes, not at the text input or the whole
   * row.
   */
  innerRef?: Ref<HostInstance>;
  ref?: Ref<ATextInputRef>;
}

/** The general text field. It shows `value` and keeps no text of its own. */
export const ATextInput = memo(function ATextInput({
  value = '',
  onValueChange,
  label,
  floatsOnFocus = false,
  name,
  placeholder,
  index,
  onFocus,
  onBlur,
  onSubmit,
  error,
  inputSuffix,
  suffix,
  suffixStyle,
  hideClearButton,
  actionButtonRight,
  style,
  inputStyle,
  labelStyle,
  labelTextStyle,
  fontSize = 17,
  lineHeight,
  fontWeight = '400',
  textAlignVertical,
  cursorColor,
  innerRef,
  ref,
  ...passedOn
}: ATextInputProps) {
  const theme = useTheme();
  // The callback may be absent, so each call to it is optional.
  const sight = use(FieldSight);
  // Not quite the input's own focus: it can stay true after a blur if the focus only moved within
  // the row.
  const [isFocused, setFocused] = useState(false);
  const input = useRef<TextInputInstance>(null);
  // The whole row rather than the input, so that the clear button lies within it when a blur is
  // judged.
  const row = useRef<HostInstance>(null);
  // The label is up when there is text, or on focus if `floatsOnFocus` asks for it. An empty field
  // with the focus but without that flag keeps its label down.
  const floating = useFloatingLabel(Boolean(label), value !== '' || (floatsOnFocus && isFocused));
  const focus = () => input.current?.focus();

  // Without a dependency list the handle is rebuilt on each render, so `setText` calls the latest
  // `onValueChange` and not one from an earlier render.
  useImperativeHandle(ref, () => ({
    focus,
    blur: () => input.current?.blur(),
    setText: (text) => onValueChange?.(text),
  }));

  // Pressing the button can take the focus from the input, so it is given back and the user can go
  // on typing.
  const clear = () => {
    onValueChange?.('');
    focus();
  };

  // While unfocused, the outer view claims taps that no child takes and focuses the input on
  // release, so the label and the padding work as part of the field. `inputSuffix` stays hidden
  // while a label lies in the empty field, since the two would share the same line. The caller's
  // `actionButtonRight` shows regardless of focus and text.
  return (
    <View style={styles.field} onStartShouldSetResponder={() => !isFocused} onResponderRelease={focus}>
      <View
        ref={row}
        style={[styles.row, isWeb && { outlineColor: theme.accent, outlineWidth: isFocused ? 2 : 0 }, style]}
      >
        <View style={styles.column}>
          {label ? (
            <FloatingLabel
              text={label}
              progress={floating.progress}
              isAtTop={passedOn.multiline}
              style={labelStyle}
              textStyle={labelTextStyle}
            />
          ) : null}
          <Animated.View style={floating.aboveStyle} />
          <Animated.View ref={innerRef} style={[styles.line, floating.lineStyle]}>
            <TextInput
              {...passedOn}
              ref={input}
              value={value}
              onChangeText={(text) => {
                // The caller gets the text first, and the caret is seen to after that.
                onValueChange?.(text);
                keepCaret(input.current);
              }}
              onFocus={() => {
                setFocused(true);
                sight?.(row.current);
                onFocus?.(index);
              }}
              onBlur={(event) => {
                // If the flag fell as soon as the focus moved to the clear button, that button
                // would be unmounted before its press could count. The button's own blur makes the
                // same check, so the flag falls once the focus leaves the row.
                setFocused(focusStaysIn(row.current, event));
                sight?.(null);
                // Runs on each blur of the input, even when `isFocused` stays true.
                onBlur?.(index);
              }}
              onSubmitEditing={() => onSubmit?.(index)}
              aria-label={label ?? name ?? placeholder}
              placeholder={label ? undefined : placeholder}
              placeholderTextColor={theme.textSecondary}
              hitSlop={16}
              cursorColor={cursorColor ?? theme.textPrimary}
              selectionColor={isIos ? theme.accent : (cursorColor ?? 'rgba(0, 0, 0, 0.3)')}
              style={[
                styles.input,
                { color: theme.textPrimary, fontSize, fontWeight, lineHeight },
                { textAlignVertical: textAlignVertical ?? (passedOn.multiline ? 'top' : 'center') },
                inputSuffix ? styles.asWideAsText : styles.asWideAsRow,
                isWeb && webInput,
                isWeb && (passedOn.multiline || inputSuffix) ? webSizedByText : null,
                inputStyle,
              ]}
            />
            {inputSuffix && !(label && value === '') ? (
              <Text numberOfLines={1} style={[styles.inputSuffix, { color: theme.textSecondary }]}>
                {inputSuffix}
              </Text>
            ) : null}
            {suffix ? (
              <Text
                numberOfLines={1}
                style={[Typography.regular15_20, styles.suffix, { color: theme.textSecondary }, suffixStyle]}
              >
                {suffix}
              </Text>
            ) : null}
          </Animated.View>
        </View>
        {actionButtonRight ? (
          <View onStartShouldSetResponder={takesTaps}>{actionButtonRight.component}</View>
        ) : isFocused && value !== '' && !hideClearButton ? (
          <Animated.View entering={FadeIn} layout={clearButtonMoves} style={styles.clear} {...leavesFocusAlone}>
            <Press
              role="button"
              label={t('common.delete')}
              onPress={clear}
              onBlur={(event) => setFocused(focusStaysIn(row.current, event))}
              hitSlop={16}
              style={styles.clearButton}
            >
              <Icon name="close" color={theme.iconPrimary} />
            </Press>
          </Animated.View>
        ) : null}
      </View>
      {error ? (
        <Animated.View entering={FadeInUp} exiting={FadeOutDown} style={styles.error} aria-live="polite">
          <Text style={[Typography.regular13_18, { color: theme.accentRed }]}>{error}</Text>
        </Animated.View>
      ) : null}
    </View>
  );
});

const clearButtonMoves = LinearTransition.duration(300).easing(Easing.bezier(0.25, 0.1, 0.25, 1));

/** Keeps a tap on the caller's own control from also giving the focus to the text. */
const takesTaps = () => true;

// What the toolkit's types don't know, since phones do it by themselves.
const webInput = { outlineStyle: 'none' } as object;
/**
 * Makes a web input as large as its content. Thus `inputSuffix` sits right behind the typed text
 * instead of at the end of a fixed width, and a multiline field grows with its lines.
 */
const webSizedByText = { fieldSizing: 'content' } as object;

const styles = StyleSheet.create({
  field: { minHeight: 26, justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', outlineStyle: 'solid' },
  column: { flexGrow: 1, flexShrink: 1 },
  line: { flexDirection: 'row', minHeight: 24 },
  input: { margin: 0, padding: 0, minWidth: 0 },
  asWideAsRow: { flexGrow: 1, flexShrink: 1, flexBasis: 0 },
  asWideAsText: { flexShrink: 1 },
  inputSuffix: { marginLeft: 2, fontSize: 17, fontWeight: '400', alignSelf: 'center' },
  suffix: { flexGrow: 1, flexShrink: 1, marginLeft: 8, marginBottom: 2, textAlign: 'right', alignSelf: 'flex-end' },
  clear: { marginLeft: 8 },
  clearButton: { borderRadius: 12 },
  error: { marginTop: 4, marginLeft: 16 },
});
