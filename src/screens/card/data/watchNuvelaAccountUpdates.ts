/*
 * Holds a socket to the card service, names the token once it opens, and passes on each message
 * that can be read. A close, or ten seconds without opening, ends the attempt, is told as
 * `closed`, and leads to another ten seconds later. The returned function ends the cycle.
 */
import { z } from 'zod';
import { logger } from '@/core/log';
import { nuvelaEndpoint } from '@/sync/card/postToCardService';
import { type SocketDevice, SocketLine } from '@/sync/sockets/SocketLine';

const CONNECT_MS = 10_000;
const REOPEN_MS = 10_000;
const notes = logger('nuve-watcher');

const eventSchema = z.object({ type: z.string(), message: z.string().optional().catch(undefined) });
export type NuvelaUpdateEvent = z.infer<typeof eventSchema>;

let count = 0;

/** Hears what changes for the token's user. When the socket closes it says "closed", and opens again. Gives the end of that. */
export function watchNuvelaAccountUpdates(
  token: string,
  onEvent: (event: NuvelaUpdateEvent) => void,
  isTestnet: boolean,
  surroundings?: SocketDevice,
): () => void {
  const number = count++;
  const line = new SocketLine(`${nuvelaEndpoint(isTestnet)}/v2/updates`, surroundings);
  let isOpen = false;
  const onClose = () => {
    notes.log(`[${number}] Disconnected`);
    isOpen = false;
    line.close();
    // This has to follow `line.close()`, which also drops a waiting timer; that is how the
    // returned function prevents a later attempt.
    line.setTimer(REOPEN_MS, open);
    onEvent({ type: 'closed' });
  };
  const open = () => {
    line.open({
      onOpen() {
        notes.log(`[${number}] Connected`);
        isOpen = true;
        line.send({ type: 'connect', token });
      },
      onText(text) {
        const event = readEvent(text);
        if (event) onEvent(event);
      },
      onClose,
    });
    // Some networks let none through without a word.
    line.setTimer(CONNECT_MS, () => isOpen || onClose());
  };
  open();
  return () => line.close();
}

function readEvent(text: string): NuvelaUpdateEvent | undefined {
  try {
    // Broken JSON and JSON of another shape, such as `null`, both throw here and are passed over.
    return eventSchema.parse(JSON.parse(text));
  } catch {
    return undefined;
  }
}
