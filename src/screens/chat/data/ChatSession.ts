import type { Socket } from 'socket.io-client';
import { after } from '@/core/calls/after';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { chatMemory } from './chatMemory';
import { type AIChatMessage, type EventHandlers, type EventName, eventSchemas } from './events';

export const MAX_MESSAGE_LENGTH = 1000;
const DOUBLE_TAP_MS = 1000;
/** Tools take a while. */
const LONGEST_SILENCE_MS = 30_000;
/** A question at which the service hangs up would go round for ever. */
const MOST_ASKS = 5;

export interface ChatState {
  isConnected: boolean;
  /** Only for a connection that was asked for: not while the client comes back by itself. */
  isConnecting: boolean;
  sessionId: string | null;
  /** Oldest first. A message that doesn't change stays the same object. */
  messages: readonly AIChatMessage[];
  isStreaming: boolean;
  streamingMessageId: string | null;
  error: string | null;
  hasPendingRequest: boolean;
  pendingRequestId: string | null;
  /** No answer comes any more to the last question, however often it was asked. */
  hasGivenUp: boolean;
}

export interface ChatOptions {
  /** The card service's. */
  userId: string;
  language: string;
  autoConnect?: boolean;
  persistHistory?: boolean;
}

const withoutLoaders = (text: string) => text.replace(/<loader\s*\/>/g, '');

/** A tag or a block of chips whose end never came would stand there as text. */
function withoutCutTag(text: string): string {
  const chips = text.lastIndexOf('<chips');
  if (chips > text.lastIndexOf('</chips>')) return text.slice(0, chips);
  const tag = text.lastIndexOf('<');
  return tag > text.lastIndexOf('>') && /^<[a-z]?$/i.test(text.slice(tag, tag + 2)) ? text.slice(0, tag) : text;
}

const noStream = { isStreaming: false, streamingMessageId: null };
const noPendingRequest = { hasPendingRequest: false, pendingRequestId: null };

/** One conversation with the assistant. It outlives its connections, which are handed in. */
export class ChatSession {
  private state: ChatState;
  private socket: Socket | null = null;
  private readonly listeners = new Set<() => void>();
  private readonly memory: ReturnType<typeof chatMemory>;
  /** The question whose answer hasn't ended. */
  private unanswered: { message: string; asks: number } | null = null;
  /** The session that is being opened takes the place of a lost one. */
  private isRecovering = false;
  /** The connection broke since the session was opened. */
  private hasDropped = false;
  /** Of a running answer. */
  private stopListening = () => {};

  constructor(private readonly options: ChatOptions) {
    const { userId, autoConnect = true, persistHistory = true } = options;
    this.memory = chatMemory(userId, persistHistory);
    this.state = {
      isConnected: false,
      isConnecting: autoConnect,
      sessionId: this.memory.text('session') || null,
      messages: this.memory.history() ?? [],
      error: null,
      hasGivenUp: false,
      ...noStream,
      ...noPendingRequest,
    };
  }

  readonly get = (): ChatState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Closes the connection that it has, and goes on over this one. */
  attach(socket: Socket | null): void {
    this.socket?.off().disconnect();
    this.socket = socket;
    if (this.state.isConnected) this.onDisconnect();
    this.set({ isConnecting: false });
    if (!socket) return;

    socket.on('connect', () => this.onConnect());
    socket.on('disconnect', () => this.onDisconnect());
    socket.on('connect_error', ({ message }) => this.set({ error: message, isConnecting: false }));
    for (const name of Object.keys(eventSchemas) as EventName[]) {
      socket.on(name, (event: unknown) => {
        const { success, data } = eventSchemas[name].safeParse(event);
        if (success) this.handlers[name](data as never);
        else captureError(new Error(`Invalid ${name} event`), 'aiChat:event');
      });
    }
    if (this.options.autoConnect !== false) this.connect();
  }

  readonly connect = (): void => {
    if (!this.socket || this.socket.connected) return;
    this.set({ isConnecting: true });
    this.socket.connect();
  };

  readonly disconnect = (): void => {
    this.socket?.disconnect();
    this.set({ isConnected: false, isConnecting: false });
  };

  /** Tells whether it was sent. */
  readonly sendMessage = (given: string): boolean => {
    const { isConnected, sessionId, messages } = this.state;
    const text = given.trim();
    if (!isConnected || !sessionId) return this.refuse(t('aiChat.notConnected'));
    if (!text) return false;
    if (given.length > MAX_MESSAGE_LENGTH) return this.refuse(t('aiChat.messageTooLong'));
    this.unanswered = { message: text, asks: 1 };
    this.memory.keep('pending', text);
    this.emit('send_message', { message: text, sessionId });
    const question = { text, isBot: false, timestamp: new Date().toISOString() };
    this.save({ messages: [...messages, question], error: null, hasGivenUp: false });
    return true;
  };

  /** As `sendMessage`, but never into an answer that is still running, and once for a double tap. */
  readonly sendReply = (text: string): boolean => {
    const { isStreaming, messages } = this.state;
    const last = messages.at(-1);
    const isSecondTap =
      last?.isBot === false && last.text === text.trim() && Date.now() - Date.parse(last.timestamp) < DOUBLE_TAP_MS;
    return !isStreaming && !isSecondTap && this.sendMessage(text);
  };

  readonly clearHistory = (): void => {
    this.unanswered = null;
    this.memory.forget('history');
    this.set({ messages: [], ...noStream });
    this.leaveSession();
    if (this.state.isConnected) this.askForSession();
    else this.connect();
  };

  private onConnect(): void {
    if (this.hasDropped && this.state.sessionId) {
      this.isRecovering = true;
      this.leaveSession();
    }
    this.hasDropped = false;
    const { sessionId } = this.state;
    if (sessionId) this.emit('join_session', { sessionId, language: this.options.language });
    else this.askForSession();
    this.set({ isConnected: true, isConnecting: false, error: null });
  }

  private onDisconnect(): void {
    this.hasDropped = true;
    this.set({ isConnected: false, isConnecting: false });
    this.breakStream();
  }

  private readonly handlers: EventHandlers = {
    session_created: ({ sessionId }) => {
      const question = this.isRecovering ? this.unanswered : null;
      this.isRecovering = false;
      this.breakStream();
      this.memory.keep('session', sessionId);
      if (question && question.asks < MOST_ASKS) {
        question.asks++;
        this.emit('send_message', { message: question.message, sessionId });
      } else if (question) {
        this.unanswered = null;
        this.set({ hasGivenUp: true });
      }
      this.set({ sessionId });
    },

    session_joined: ({ sessionId, hasPendingRequest, pendingRequestId = null, serverHistory }) => {
      this.memory.keep('session', sessionId);
      this.set({ sessionId, hasPendingRequest, pendingRequestId });
      if (serverHistory?.length && this.state.messages.length === 0) this.save({ messages: serverHistory });
      const message = this.memory.text('pending');
      if (!hasPendingRequest || !pendingRequestId || !message) return;
      this.emit('send_message', { message, sessionId, requestId: pendingRequestId });
      this.memory.forget('pending');
    },

    receive_message: (message) => {
      if (message.isBot) this.unanswered = null;
      this.save({ messages: [...this.state.messages, message], ...(message.isBot && noPendingRequest) });
    },

    stream_start: ({ messageId: id, timestamp }) => {
      const message = { id, text: '', isBot: true, timestamp: timestamp ?? new Date().toISOString(), streaming: true };
      const messages = [...this.state.messages, message];
      this.save({ messages, isStreaming: true, streamingMessageId: id, ...noPendingRequest });
    },

    stream_chunk: ({ messageId, chunk }) => {
      // An answer that an error had ended may go on.
      const grow = ({ text }: AIChatMessage) => ({ text: withoutLoaders(text) + chunk, streaming: true });
      this.set({ messages: this.edited(messageId, grow) });
    },

    stream_end: ({ messageId, fullText }) => {
      const messages = this.edited(messageId, () => ({ text: withoutLoaders(fullText), streaming: false }));
      // The late end of an answer that was cleared or broken off says nothing of the one that runs now.
      const isCurrent = messageId === this.state.streamingMessageId;
      if (isCurrent || messages.at(-1)?.id === messageId) this.unanswered = null;
      this.save({ messages, ...(isCurrent && noStream) });
    },

    error: ({ error, message }) => {
      if (error !== 'SESSION_NOT_FOUND') {
        if (this.state.isStreaming) {
          // It may have been about something else.
          this.breakStream(true);
        } else {
          this.unanswered = null;
          this.set({ hasGivenUp: true, ...noPendingRequest });
        }
        return this.set({ error: message ?? error });
      }
      this.breakStream();
      // A question and its mirror are both refused. The first refusal has asked for a session already.
      if (!this.state.sessionId) return;
      this.isRecovering = true;
      this.leaveSession();
      this.askForSession();
    },
  };

  /** The field opens again. What still comes goes on where it was. */
  private readonly onSilence = (): void => {
    this.breakStream(true);
    this.set({ error: t('common.checkInternetConnection') });
  };

  /** Ends the running answers; two quick questions have two. What came of them stays, if that is more than a loader. */
  private breakStream(mayGoOn = false): void {
    const { messages } = this.state;
    if (!messages.some(({ streaming }) => streaming)) return;
    const broken = messages.flatMap((one) => {
      if (!one.streaming) return one;
      const came = withoutLoaders(one.text);
      const text = mayGoOn ? came : withoutCutTag(came);
      return mayGoOn || text.trim() ? { ...one, text, streaming: false } : [];
    });
    this.save({ messages: broken, ...noStream });
  }

  /** The same list if no message has the id. A new session may use an id again, so the newest counts. */
  private edited(id: string, change: (message: AIChatMessage) => Partial<AIChatMessage>): readonly AIChatMessage[] {
    const { messages } = this.state;
    const message = messages.findLast((one) => one.id === id);
    return message ? messages.map((one) => (one === message ? { ...one, ...change(one) } : one)) : messages;
  }

  private leaveSession(): void {
    this.memory.forget('session');
    this.set({ sessionId: null });
  }

  private askForSession(): void {
    const { userId, language } = this.options;
    this.emit('new_session', { userId, language });
  }

  private refuse(error: string): false {
    this.set({ error });
    return false;
  }

  /** The client would keep it during a drop, and send it ahead of the next session. */
  private emit(name: string, event: object): void {
    if (this.socket?.connected) this.socket.emit(name, event);
  }

  private save(changes: Partial<ChatState>): void {
    this.set(changes);
    this.memory.keep('history', this.state.messages);
  }

  private set(changes: Partial<ChatState>): void {
    const before = this.state;
    this.state = { ...before, ...changes };
    this.stopListening();
    if (this.state.isStreaming) this.stopListening = after(LONGEST_SILENCE_MS, this.onSilence);
    const { isConnected, sessionId, messages } = this.state;
    const isNew = messages !== before.messages || sessionId !== before.sessionId || isConnected !== before.isConnected;
    // The service keeps a copy of the whole list.
    if (isNew && sessionId && messages.length > 0) this.emit('history', { sessionId, messages });
    for (const listener of this.listeners) listener();
  }
}
