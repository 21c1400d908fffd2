import { Refusal, service } from './service';
import type { Received, World } from './world';

/** The clock of the whole world, and what was reported to outside parties. */
export const steering = service({
  name: 'steering',
  host: 'service',
  state: () => null,
  controls: {
    clock: ({ world, body }: { world: World; body: { advance: number } }) => {
      if (!Number.isSafeInteger(body.advance)) throw new Refusal(400, 'The clock advances by whole seconds');
      world.advance(body.advance);
      return { now: world.now() };
    },
    received: ({ world, body }: { world: World; body: { name?: string } }): Received[] =>
      world.received.filter(({ name }) => body.name === undefined || name === body.name),
  },
});
