import { type RefObject, useEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, ScrollViewInstance } from 'react-native';
import { after } from '@/core/calls/after';
import type { ChatState } from '../data/ChatSession';

/** From this far above the end, the user is reading older messages. */
const AWAY = 50;
/** A list that is no more than this taller than its frame has nothing to be away from. */
const SHORT = 100;
/** So long after a move up the list is still in the user's hand, and a chunk that brought it back would stop the move. */
const HELD_MS = 300;

type List = RefObject<ScrollViewInstance | null>;

/** Once what has come is laid out. */
const scrollLater = (list: List) => after(100, () => list.current?.scrollToEnd({ animated: true }));

/** Keeps the list at the newest message, unless the user has scrolled away from it. */
export function useChatScroll(list: List, { messages, isStreaming }: Pick<ChatState, 'messages' | 'isStreaming'>) {
  const [isAway, setAway] = useState(false);
  const measured = useRef({ content: 0, visible: 0, offset: 0 });
  const heldUntil = useRef(0);
  const focusTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(focusTimer.current), []);

  const count = messages.length;
  useEffect(() => (count > 0 && !isAway ? scrollLater(list) : undefined), [list, count, isAway]);

  useEffect(() => (isStreaming || isAway ? undefined : scrollLater(list)), [list, isStreaming, isAway]);

  const growing = isStreaming && messages.findLast(({ streaming }) => streaming)?.text ? messages : null;
  const followTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    // The next chunk doesn't put it off: quick ones would leave the list behind until they pause.
    if (!growing || isAway || followTimer.current) return;
    followTimer.current = setTimeout(() => {
      followTimer.current = undefined;
      if (Date.now() >= heldUntil.current) list.current?.scrollToEnd({ animated: false });
    }, 10);
  }, [list, growing, isAway]);

  const toEnd = () => {
    list.current?.scrollToEnd({ animated: true });
    setAway(false);
  };

  return {
    isAway,
    toEnd,
    /** Follows again, from the next change on. */
    follow: () => setAway(false),
    onScroll: ({ nativeEvent }: { nativeEvent: NativeScrollEvent }) => {
      const content = nativeEvent.contentSize.height;
      const visible = nativeEvent.layoutMeasurement.height;
      const offset = nativeEvent.contentOffset.y;
      if (visible === 0) return;
      const distance = content - visible - offset;
      // Only a move up leads away: on its own way down, the list is often far from an end that has grown meanwhile.
      const isMoveUp = offset < measured.current.offset;
      if (distance < AWAY) setAway(false);
      else if (isMoveUp) setAway(true);
      // A list that became shorter moves up as well, but stands at its end.
      if (isMoveUp && distance > 1) heldUntil.current = Date.now() + HELD_MS;
      measured.current = { content, visible, offset };
    },
    /** A list that was hidden has lost its place, and one that became lower its end. */
    onLayout: () => {
      if (isAway) list.current?.scrollTo({ y: measured.current.offset, animated: false });
      else list.current?.scrollToEnd({ animated: false });
    },
    onScrollEndDrag: () => {
      const { content, visible } = measured.current;
      if (content === 0 || visible === 0 || content <= visible + SHORT) setAway(false);
    },
    /** Waits for the keyboard. */
    onInputFocus: () => {
      clearTimeout(focusTimer.current);
      focusTimer.current = setTimeout(toEnd, 300);
    },
  };
}
