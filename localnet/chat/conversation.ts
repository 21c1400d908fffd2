/*
 * Serves the chat's events on one socket: it opens sessions, mirrors their history and answers
 * questions in a stream of chunks or in one message. Sessions, planned answers and the release
 * promise are in a state that the connections share, so a user can join an earlier session from a
 * new connection. An event has to pass its schema and, except for `new_session`, the check of the
 * session's owner before its handler runs. A question keeps its session pending until its answer
 * is delivered, and a client that joins is told so.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Socket } from 'socket.io';
import { z } from 'zod';
import { isoTime } from '../card/answers';
import type { User } from '../card/users';
import type { World } from '../world';
import { answerTo } from './assistant';

const LOADER = '<loader />';
/** Short enough to cut every tag. */
const CHUNK_LETTERS = 12;
const THINKING_MS = 400;
const CHUNK_MS = 20;

export const plannedAnswer = z.object({
  text: z.string(),
  /** One "receive_message" in place of a stream. */
  whole: z.boolean().optional(),
  /** The text is why the question gets no answer. */
  refused: z.boolean().optional(),
  /** The stream waits for `chatRelease` after so many chunks. The first is the loader. */
  holdAfter: z.int().min(0).optional(),
});
type Answer = z.infer<typeof plannedAnswer>;

interface Session {
  user: User;
  /** As the app last mirrored it. */
  history: unknown[];
  /** The request that has no whole answer yet. */
  pendingId: string | null;
}

export interface Conversations {
  sessions: Map<string, Session>;
  /** Given in place of the assistant's own, oldest first. */
  planned: Answer[];
  release: PromiseWithResolvers<void>;
}

const inSession = z.object({ sessionId: z.string() });
const language = z.string().min(1);
const opening = z.object({ userId: z.string(), language });
const joining = inSession.extend({ language });
const question = inSession.extend({ message: z.string().min(1).max(1000), requestId: z.string().optional() });
const mirror = inSession.extend({
  messages: z.array(z.looseObject({ text: z.string(), isBot: z.boolean(), timestamp: z.string() })).min(1),
});

/** Serves one connection of a user whose token was accepted. */
export function converse(socket: Socket, user: User, state: Conversations, world: World): void {
  const refuse = (error: string, message: string) => socket.emit('error', { error, message });

  // `safeParse` turns a malformed event into an "error" event for the client, where a throw would
  // escape from the socket's listener.
  function on<Event>(name: string, schema: z.ZodType<Event>, handle: (event: Event) => unknown) {
    socket.on(name, (given: unknown) => {
      const { success, data } = schema.safeParse(given);
      if (success) handle(data);
      else refuse('INVALID_REQUEST', `"${name}" is not right`);
    });
  }

  const onSession = <Event extends z.infer<typeof inSession>>(
    name: string,
    schema: z.ZodType<Event>,
    handle: (session: Session, event: Event) => unknown,
  ) =>
    on(name, schema, (event) => {
      const session = state.sessions.get(event.sessionId);
      // Users are compared as objects, not by id, so the lookup of a token has to give the same
      // object each time. A missing session and another user's get the same answer.
      if (session?.user === user) handle(session, event);
      else refuse('SESSION_NOT_FOUND', 'There is no such session');
    });

  /** False when the connection ended first. */
  async function deliver({ text, whole, refused, holdAfter }: Answer): Promise<boolean> {
    // The server's `emit` returns true, so a refusal counts as an answer and ends the pending
    // request.
    if (refused) return refuse('REFUSED', text);
    const [messageId, timestamp] = [randomUUID(), isoTime(world.now())];
    if (whole) return socket.emit('receive_message', { id: messageId, text, isBot: true, timestamp });
    // Taken before the first chunk, because `chatRelease` resolves this promise and puts a new one
    // in its place. Read later, it could be the new one, and the stream would miss its release.
    const { promise: released } = state.release;
    // The `s` flag lets the dot match line breaks, and `u` keeps surrogate pairs whole. A text of
    // 30 letters gives the loader and chunks of 12, 12 and 6; an empty text gives the loader
    // alone.
    const chunks = [LOADER, ...(text.match(new RegExp(`.{1,${CHUNK_LETTERS}}`, 'gsu')) ?? [])];
    socket.emit('stream_start', { messageId, timestamp });
    for (let sent = 0; socket.connected; sent++) {
      // With 0 the stream waits before the loader, with the number of chunks just before
      // `stream_end`, and with more than that it doesn't wait.
      if (sent === holdAfter) await released;
      if (sent === chunks.length) return socket.emit('stream_end', { messageId, fullText: chunks.join('') });
      socket.emit('stream_chunk', { messageId, chunk: chunks[sent] });
      await sleep(sent === 0 ? THINKING_MS : CHUNK_MS);
    }
    return false;
  }

  on('new_session', opening, ({ userId }) => {
    if (userId !== user.userId) return refuse('INVALID_USER_ID', "The user id is not the token's");
    const sessionId = randomUUID();
    state.sessions.set(sessionId, { user, history: [], pendingId: null });
    return socket.emit('session_created', { sessionId });
  });
  onSession('join_session', joining, ({ history, pendingId }, { sessionId }) =>
    socket.emit('session_joined', {
      sessionId,
      hasPendingRequest: pendingId !== null,
      pendingRequestId: pendingId ?? undefined,
      serverHistory: history,
    }),
  );
  onSession('history', mirror, (session, { messages }) => {
    session.history = messages;
  });
  onSession('send_message', question, async (session, { message, requestId = randomUUID() }) => {
    session.pendingId = requestId;
    const isAnswered = await deliver(state.planned.shift() ?? { text: answerTo(message, user) });
    // A newer question may have put its own id here meanwhile, and the end of the older answer
    // must not clear it. An answer cut short by a disconnect leaves the id, so the session still
    // shows a pending request when it is joined again.
    if (isAnswered && session.pendingId === requestId) session.pendingId = null;
  });
}
