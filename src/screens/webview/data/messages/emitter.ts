/*
 * Takes the emitter's messages: "appReady" marks the view loaded after 100 ms, other non-empty
 * events change nothing, and false means the message isn't the emitter's.
 */
import { z } from 'zod';
import type { PageCall } from './pageCall';

export const DAppEmitterEvents = { APP_READY: 'appReady' } as const;

const emitted = z.object({ name: z.literal('dapp-emitter'), args: z.object({ event: z.string().min(1) }) });

export function processEmitterMessage({ data }: PageCall, setLoaded: () => void): boolean {
  const event = emitted.safeParse(data).data?.args.event;
  if (event === DAppEmitterEvents.APP_READY) setTimeout(setLoaded, 100);
  return event !== undefined;
}
