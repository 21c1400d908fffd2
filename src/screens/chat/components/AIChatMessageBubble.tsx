// biome-ignore-all lint/suspicious/noArrayIndexKey: a text grows at its end, so its parts keep their places
import { memo, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { after } from '@/core/calls/after';
import { t } from '@/i18n/t';
import { useToastMargin } from '@/navigation/tabBar';
import { Press } from '@/ui/components/Press';
import { useCopy } from '@/ui/feedback/useCopy';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { AIChatMessage } from '../data/events';
import {
  extractPlainText,
  type MessagePart,
  type ParsedMessage,
  parseAIMarkupWithOrder,
  parseTextFormatting,
  withoutExcessMotion,
} from '../data/markup';
import { BubbleBody, BubbleRow, BubbleTime } from './bubble';
import { MarkupElement, type OnChipPress } from './MarkupElement';

interface BubbleProps {
  message: AIChatMessage;
  isTab: boolean;
  onChipPress: OnChipPress;
}

/**
 * A user's text stays one text part, so it can't bring up components, though FormattedText still
 * reads headings and bold in it. A bot's text is parsed into parts for the bubble and components
 * that trail below it; only the former pass through withoutExcessMotion.
 */
function partsOf(text: string, isBot: boolean): ParsedMessage {
  if (!isBot) return { content: [{ type: 'text', content: text }], trailingComponents: [] };
  const { content, trailingComponents } = parseAIMarkupWithOrder(text);
  return { content: withoutExcessMotion(content), trailingComponents };
}

/**
 * One such part is enough to make the whole bubble wide. Trailing components aren't asked, as they
 * stand outside the bubble's body.
 */
const isRow = (part: MessagePart) => part.type === 'component' && ['tx', 'nav'].includes(part.component.type);

/**
 * Being memoised, it compares its props by identity: a message that grows has to arrive as a new
 * object, or its new text won't show.
 */
export const AIChatMessageBubble = memo(function AIChatMessageBubble({ message, isTab, onChipPress }: BubbleProps) {
  const theme = useTheme();
  const { text, isBot, timestamp } = message;
  const { content, trailingComponents } = partsOf(text, isBot);
  const isWide = content.some(isRow);
  const color = isBot ? theme.textPrimary : theme.textUnchangeable;

  return (
    <BubbleRow isBot={isBot} isWide={isWide}>
      <BubbleBody isBot={isBot} isWide={isWide}>
        {content.map((part, index) =>
          part.type === 'text' ? (
            <FormattedText key={index} text={part.content} color={color} isLast={index === content.length - 1} />
          ) : (
            <View key={index} style={styles.element}>
              <MarkupElement element={part.component} isTab={isTab} onChipPress={onChipPress} />
            </View>
          ),
        )}
      </BubbleBody>
      {trailingComponents.map((element, index) => (
        <View key={index} style={styles.trailing}>
          <MarkupElement element={element} isTab={isTab} onChipPress={onChipPress} />
        </View>
      ))}
      <View style={styles.footer}>
        {isBot ? <CopyButton text={text} /> : null}
        <BubbleTime ms={Date.parse(timestamp)} />
      </View>
    </BubbleRow>
  );
});

/**
 * Keyed by the heading level that parseTextFormatting gives. A heading's style wins where a run is
 * bold as well.
 */
const headings = { 1: Typography.semiBold20_28, 2: Typography.semiBold17_24, 3: Typography.semiBold15_20 };

/**
 * All three props are primitives and compared by value, so while a reply grows, the parts whose
 * text stays the same aren't parsed again. The runs sit inside one Text, so they wrap as one
 * paragraph and inherit its colour.
 */
const FormattedText = memo(function FormattedText(props: { text: string; color: string; isLast: boolean }) {
  return (
    <Text style={[Typography.regular17_24, { color: props.color }, props.isLast ? null : styles.followed]}>
      {parseTextFormatting(props.text).map(({ text, heading, bold }, index) =>
        heading || bold ? (
          <Text key={index} style={heading ? headings[heading] : Typography.semiBold15_20}>
            {text}
          </Text>
        ) : (
          text
        ),
      )}
    </Text>
  );
});

function CopyButton({ text }: { text: string }) {
  const theme = useTheme();
  const copy = useCopy();
  const marginBottom = useToastMargin();
  // A count and not a flag, so that each press runs the effect again and restarts the two seconds.
  // With presses at 0 and 1.5 seconds the accent colour ends at 3.5, not at 2.
  const [presses, setPresses] = useState(0);
  useEffect(() => {
    // Zero is the idle state, at first and after the reset, and needs no timer.
    if (presses === 0) return;
    return after(2000, () => setPresses(0));
  }, [presses]);

  const onPress = () => {
    setPresses(presses + 1);
    // The text still holds the bot's markup here, so it is reduced before it is copied.
    copy(extractPlainText(text), t('common.copied'), { marginBottom });
  };
  return (
    <Press role="button" label={t('common.copy')} onPress={onPress} hitSlop={copySlop} style={styles.copy}>
      <Icon name="copy" size={16} color={presses > 0 ? theme.accent : theme.textPrimary} />
    </Press>
  );
}

/** Not upwards, where it would take the presses of a chip's lower half. */
const copySlop = { top: 0, left: 16, right: 16, bottom: 16 };

/**
 * With copySlop the copy button of 24 by 24 takes presses over 56 by 40: 16 more on the left, on
 * the right and below.
 */
const styles = StyleSheet.create({
  followed: { marginBottom: 8 },
  element: { marginVertical: 4 },
  trailing: { maxWidth: '100%', marginTop: 6 },
  footer: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  copy: { width: 24, height: 24, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
});
