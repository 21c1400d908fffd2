import { z } from 'zod';
import { keep, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { verifyConnectAnswer } from '../tonconnect/verify';

interface State {
  /** Keys whose answers, grants and revokes fail. */
  refused: Set<string>;
}

const refusal = z.object({ key: z.string(), stop: z.boolean().optional() });
const answered = z.object({ key: z.string(), kind: z.enum(['tonconnect-v2', 'quillon-x']) });
const keyOnly = z.strictObject({ key: z.string() });

function receive(call: Call<State>, name: string) {
  const body = readBody(keyOnly, call);
  if (call.state.refused.has(body.key)) throw new Refusal(403, 'This key is refused');
  return keep(call.world, name, body);
}

function answer(call: Call<State>) {
  const { key } = readBody(answered, call);
  const ok = verifyConnectAnswer(call.body).ok && !call.state.refused.has(key);
  if (ok) keep(call.world, 'answer', call.body);
  return { ok };
}

/** Which web apps may ask a wallet. `received` gives what was accepted, as "answer", "grant" and "revoke". */
export const connect = service({
  name: 'connect',
  host: 'service',
  state: (): State => ({ refused: new Set() }),
  routes: {
    'POST /connect/answer': answer,
    'POST /connect/grant': (call) => receive(call, 'grant'),
    'POST /connect/revoke': (call) => receive(call, 'revoke'),
  },
  controls: {
    /** Refuses this key from now on, or with `stop` no more. */
    refuseKey: (call: Call<State, z.input<typeof refusal>>) => {
      const { key, stop } = readBody(refusal, call);
      if (stop) call.state.refused.delete(key);
      else call.state.refused.add(key);
      return {};
    },
  },
});
