import { z } from 'zod';

/** Other fields of the service are kept: the list is mirrored back to it. */
export const messageSchema = z.looseObject({
  /** The user's messages have none. */
  id: z.string().nullish(),
  /** The assistant's carries markup. */
  text: z.string(),
  isBot: z.boolean(),
  /** ISO 8601. */
  timestamp: z.string(),
  streaming: z.boolean().nullish(),
});
export type AIChatMessage = z.infer<typeof messageSchema>;

const ofSession = z.object({ sessionId: z.string().min(1) });
const ofStream = z.object({ messageId: z.string() });

/** What the chat service sends, by the event's name. */
export const eventSchemas = {
  session_created: ofSession,
  session_joined: ofSession.extend({
    hasPendingRequest: z.boolean(),
    pendingRequestId: z.string().nullish(),
    serverHistory: z.array(messageSchema).nullish(),
  }),
  receive_message: messageSchema,
  stream_start: ofStream.extend({ timestamp: z.string().nullish() }),
  stream_chunk: ofStream.extend({ chunk: z.string() }),
  stream_end: ofStream.extend({ fullText: z.string() }),
  error: z.object({ error: z.string(), message: z.string().nullish() }),
};

export type EventName = keyof typeof eventSchemas;
export type EventHandlers = { [Name in EventName]: (event: z.infer<(typeof eventSchemas)[Name]>) => void };
