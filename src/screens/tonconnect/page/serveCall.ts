/*
 * Parses a page's message into a call, runs the named operation and posts its outcome to the
 * document that asked. The invocationId is sent back unchanged with either status, which ties the
 * response to its call.
 */
import { z } from 'zod';
import { errorText } from '@/core/log';
import type { PageMessage } from '@/platform/pageView/types';
import { getInjectableJSMessage, WebViewBridgeMessageType } from '@/tonconnect/pageScript';

/**
 * Arguments come from the page unchecked, so each operation has to test their types itself.
 */
export type Operations<Context> = Readonly<Record<string, (context: Context, ...args: unknown[]) => unknown>>;

/**
 * An unusable name still passes, so that the page gets an error for it; args that are no array
 * become an empty list.
 */
const callCodec = z.object({
  type: z.literal(WebViewBridgeMessageType.invokeRnFunc),
  invocationId: z.string(),
  name: z.unknown().optional(),
  args: z.array(z.unknown()).catch([]),
});
type Call = z.infer<typeof callCodec>;

/** Null for any other message of a page. */
export function readCall({ text }: PageMessage): Call | null {
  try {
    return callCodec.safeParse(JSON.parse(text)).data ?? null;
  } catch {
    return null;
  }
}

/** Into the document that sent `message`, and no later one. */
export const postToPage = (message: PageMessage, record: object): void =>
  message.reply(getInjectableJSMessage(JSON.stringify(record)));

/** Runs what a page has called, and settles its promise. */
export async function serveCall<Context extends { message: PageMessage }>(
  { invocationId, name, args }: Call,
  operations: Operations<Context>,
  context: Context,
) {
  const { message } = context;
  const response = { type: WebViewBridgeMessageType.functionResponse, invocationId };
  try {
    // A Map of the record's own entries finds no inherited name such as 'toString', and a name
    // that is no string matches nothing.
    const operation = new Map<unknown, Operations<Context>[string]>(Object.entries(operations)).get(name);
    if (!operation) throw new Error('Unknown function');
    // Awaited inside the try, so that a rejected promise reaches the catch as a thrown error does.
    // An operation that returns nothing leaves data undefined, which JSON.stringify omits.
    postToPage(message, { ...response, status: 'fulfilled', data: await operation(context, ...args) });
  } catch (error) {
    postToPage(message, { ...response, status: 'rejected', data: errorText(error) });
  }
}
