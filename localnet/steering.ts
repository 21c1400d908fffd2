/*
 * Offers two controls over the shared world: one moves the clock that both chains read, the other
 * lists what was recorded in `received`, narrowed to one name if given.
 */
import { z } from 'zod';
import { readBody } from './requests';
import { type Call, Refusal, service } from './service';
import type { Received } from './world';

const step = z.object({ advance: z.int() });
const named = z.object({ name: z.string().optional() });

/** The clock of the whole world, and what was reported to outside parties. */
export const steering = service({
  name: 'steering',
  host: 'service',
  state: () => null,
  controls: {
    clock: (call: Call<null, z.input<typeof step>>) => {
      const { world } = call;
      const { advance } = readBody(step, call);
      const then = world.now() + advance;
      // Block times are unsigned 32-bit seconds. A negative step is allowed down to 0, though a
      // chain's own time stays at its newest block until the clock passes it.
      if (then < 0 || then >= 2 ** 32) throw new Refusal(400, 'A block cannot have that time');
      world.advance(advance);
      return { now: world.now() };
    },
    received: (call: Call<null, z.input<typeof named>>): Received[] => {
      const { name } = readBody(named, call);
      return call.world.received.filter((one) => name === undefined || one.name === name);
    },
  },
});
