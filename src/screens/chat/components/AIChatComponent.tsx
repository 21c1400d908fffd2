/*
 * Draws a conversation: the bubbles, the notes below them, the scroll button and the input, all
 * fed by the connection in useAIChatSocket. Messages come down from that hook, while typed texts
 * and pressed chips go up through send. An initial message goes out by itself once there is a
 * session. The parent can clear or reconnect through the ref, and hears of errors through onError.
 */
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import {
  ScrollView,
  type ScrollViewInstance,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { LayoutAnimationConfig } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { ChatOptions } from '../data/ChatSession';
import { firstMessageText, type InitMessage } from '../data/firstMessage';
import { useAIChatSocket } from '../data/useAIChatSocket';
import { AIChatMessageBubble } from './AIChatMessageBubble';
import { AIChatWelcome } from './AIChatWelcome';
import { ChatInput } from './ChatInput';
import { ConnectionStrip } from './ConnectionStrip';
import { PulsingDot } from './dots';
import { ScrollDownButton } from './ScrollDownButton';
import { useChatScroll } from './useChatScroll';

export interface AIChatHandle {
  clearHistory(): void;
  reconnect(): void;
}

/**
 * The language is left out because this component hands none on to the socket hook.
 */
interface AIChatProps extends Omit<ChatOptions, 'language'> {
  isTab: boolean;
  /**
   * Without it no strip tells of a lost connection, though the input still closes.
   */
  showConnectionStatus?: boolean;
  /** Gets one attempt, as soon as there is a session. */
  initMessage?: InitMessage;
  placeholder?: string;
  /**
   * Passed to the input, which takes 0.3 of it as its own limit: 600 lets the field grow to 180.
   */
  maxHeight?: number;
  /** The view itself shows no error. */
  onError?: (text: string) => void;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<AIChatHandle>;
}

/** A whole conversation, with its connection. It brings the socket client and the stickers, so load it on demand. */
export function AIChatComponent({ ref, ...props }: AIChatProps) {
  const { userId, autoConnect, persistHistory, isTab, initMessage, onError } = props;
  const theme = useTheme();
  const chat = useAIChatSocket({ userId, autoConnect, persistHistory });
  const { isConnected, isStreaming, messages, error, sendMessage, sendReply, clearHistory, connect } = chat;
  const list = useRef<ScrollViewInstance>(null);
  const { isAway, toEnd, follow, onInputFocus, ...listEvents } = useChatScroll(list, {
    messages,
    isStreaming,
  });
  // There is no dependency list, so the handle is renewed with each render and holds the current
  // functions.
  useImperativeHandle(ref, () => ({ clearHistory, reconnect: connect }));

  // Reads the latest onError without being a dependency. ChatScreen passes a new function at each
  // render, which as a dependency would report the same error again.
  const report = useEffectEvent((text: string) => onError?.(text));
  // An error still set when the connection comes back is reported then, since isConnected is a
  // dependency too.
  useEffect(() => {
    // Of a lost connection the strip tells, in better words.
    if (error && isConnected) report(error);
  }, [error, isConnected]);

  const hasSession = isConnected && chat.sessionId !== null;
  // A ref outlives reconnects, so a second session doesn't send the initial message again. Only a
  // new mount starts from false.
  const hasBegun = useRef(false);
  useEffect(() => {
    if (!hasSession || !initMessage || hasBegun.current) return;
    // Set before the call and whatever comes of it, which is what limits the message to one
    // attempt.
    hasBegun.current = true;
    sendMessage(firstMessageText(initMessage));
  }, [hasSession, initMessage, sendMessage]);

  // The result goes back to ChatInput, which keeps its text on false. The list is told to follow
  // only when something was sent.
  const send = (text: string) => {
    const isSent = sendReply(text);
    if (isSent) follow();
    return isSent;
  };
  // A chip answers with its title, as though the user had typed it; the value isn't sent.
  const onChipPress = (_value: string, title: string) => send(title);

  // The waiting row compares with false on purpose: in an empty list at(-1) gives undefined, and
  // no dot shows. A message with neither text nor streaming draws nothing but keeps its index, so
  // the keys of those after it don't shift.
  return (
    <View style={[styles.fill, props.style]}>
      {props.showConnectionStatus && !isConnected ? (
        <ConnectionStrip isConnecting={chat.isConnecting} connect={connect} />
      ) : null}
      <View style={styles.fill}>
        <ScrollView
          ref={list}
          {...listEvents}
          scrollEventThrottle={16}
          showsVerticalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.content}
        >
          <LayoutAnimationConfig skipExiting>
            <View role="log" aria-busy={isStreaming}>
              {isConnected ? <AIChatWelcome /> : null}
              {messages.map((message, index) =>
                message.text || message.streaming ? (
                  <AIChatMessageBubble
                    // biome-ignore lint/suspicious/noArrayIndexKey: the service may use an id twice, and no message moves
                    key={`${message.id ?? message.timestamp}-${index}`}
                    message={message}
                    isTab={isTab}
                    onChipPress={onChipPress}
                  />
                ) : null,
              )}
            </View>
          </LayoutAnimationConfig>
          {messages.at(-1)?.isBot === false && !chat.hasGivenUp ? (
            <View style={styles.waiting}>
              <PulsingDot color={theme.accent} />
              <LoadingNote />
            </View>
          ) : null}
          {chat.hasPendingRequest ? (
            <Text style={[Typography.regular13_18, styles.note, { color: theme.textSecondary }]}>
              {t('aiChat.recoveringRequest')}
            </Text>
          ) : null}
        </ScrollView>
        {isAway && (isStreaming || messages.length > 0) ? (
          <ScrollDownButton isStreaming={isStreaming} onPress={toEnd} />
        ) : null}
      </View>
      <ChatInput
        isOpen={isConnected && !isStreaming}
        placeholder={props.placeholder}
        maxHeight={props.maxHeight}
        onSend={send}
        onFocus={onInputFocus}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { paddingBottom: 8 },
  // As high as the note that comes after a while: the list doesn't follow what grows by itself.
  waiting: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 20,
    marginHorizontal: 24,
    marginVertical: 6,
  },
  note: { margin: 8, textAlign: 'center', fontStyle: 'italic' },
});
