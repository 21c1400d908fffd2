import { z } from 'zod';
import { keep, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';

interface State {
  /** Keys whose grants and revokes fail. */
  refused: Set<string>;
}

const keyOnly = z.strictObject({ key: z.string() });

function receive(call: Call<State>, name: string) {
  const body = readBody(keyOnly, call);
  if (call.state.refused.has(body.key)) throw new Refusal(403, 'This key is refused');
  return keep(call.world, name, body);
}

/** Which web apps may ask a wallet. `received` gives what was granted and revoked, under these two names. */
export const connect = service({
  name: 'connect',
  host: 'service',
  state: (): State => ({ refused: new Set() }),
  routes: {
    'POST /connect/grant': (call) => receive(call, 'grant'),
    'POST /connect/revoke': (call) => receive(call, 'revoke'),
  },
  controls: {
    /** Refuses this key from now on, or with `stop` no more. */
    refuseKey: ({ state, body }: Call<State, { key: string; stop?: boolean }>) => {
      if (body.stop) state.refused.delete(body.key);
      else state.refused.add(body.key);
      return {};
    },
  },
});
