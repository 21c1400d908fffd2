import { sha256 } from '@noble/hashes/sha2.js';
import { z } from 'zod';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { type Builder, beginCell } from '@/ton/cell/Builder';
import { safeSignVerify } from '@/ton/keys/sign';
import { readBody } from '../requests';
import { type Call, Refusal, service } from '../service';

interface Stored {
  seq: number;
  /** Base64 of the sealed bytes. */
  value: string | null;
}

interface State {
  /** By storage key, in Base64. */
  values: Map<string, Stored>;
  /** Writes that arrived while they are held. Null when they are carried out at once. */
  held: (() => void)[] | null;
}

/** Seconds that a request may be valid for. */
const LONGEST = 600;

const base64 = z.base64().transform(fromBase64);
const uint32 = z.int().min(0).max(0xffffffff);
const reading = z.object({ key: base64.refine((key) => key.length === 32), signature: base64, time: uint32 });
const writing = reading.extend({ seq: uint32, value: base64 });

type Signed = z.infer<typeof reading>;

/** The key is the owner's: whoever can sign with it may read and write. */
function admit({ key, signature, time }: Signed, now: number, store = (_builder: Builder) => {}) {
  const signed = beginCell().storeBytes(key).storeWritable(store).storeUint(time, 32).endCell();
  if (!safeSignVerify(signed, signature, key)) throw new Refusal(403, 'The signature is wrong');
  if (time < now) throw new Refusal(403, 'The request has expired');
  if (time > now + LONGEST) throw new Refusal(403, 'The request would be valid for too long');
}

const stored = ({ values }: State, key: string): Stored => values.get(key) ?? { seq: 0, value: null };

const someKey = z.object({ key: z.string().optional() });
const holding = z.object({ release: z.boolean().optional() });
const write = z.object({ key: z.string(), value: z.string().nullable() });
const replacement = write.extend({ value: z.base64().nullable() });

/** Small sealed values that the devices of one phrase share. What is in them only those devices can read. */
export const storage = service({
  name: 'storage',
  host: 'service',
  state: (): State => ({ values: new Map(), held: null }),
  routes: {
    'POST /storage/read': (call) => {
      const request = readBody(reading, call);
      admit(request, call.world.now());
      return { ok: true, value: stored(call.state, toBase64(request.key)) };
    },
    'POST /storage/write': async (call) => {
      const request = readBody(writing, call);
      const { seq, value } = request;
      admit(request, call.world.now(), (builder) => builder.storeBytes(sha256(value)).storeUint(seq, 32));
      const { held } = call.state;
      if (held) await new Promise<void>((release) => held.push(release));
      const key = toBase64(request.key);
      const updated = stored(call.state, key).seq === seq;
      if (updated) call.state.values.set(key, { seq: seq + 1, value: toBase64(value) });
      return { updated, current: stored(call.state, key) };
    },
  },
  controls: {
    /** Every value that was written, by storage key. */
    stored: ({ state }: Call<State, { key?: string }>) => Object.fromEntries(state.values),
    /** Puts a value in place of the stored one, as another device would. */
    store: (call: Call<State, z.infer<typeof write>>) => {
      const { key, value } = readBody(replacement, call);
      call.state.values.set(key, { seq: stored(call.state, key).seq + 1, value });
      return {};
    },
    /** Changes a byte in the value of this key, or in every value, so that it can't be opened any more. */
    damage: (call: Call<State, z.input<typeof someKey>>) => {
      const { state } = call;
      const body = readBody(someKey, call);
      for (const [key, one] of state.values) {
        if (one.value === null || (body.key !== undefined && body.key !== key)) continue;
        const bytes = fromBase64(one.value);
        bytes[bytes.length - 1]! ^= 1;
        state.values.set(key, { ...one, value: toBase64(bytes) });
      }
      return {};
    },
    /** Keeps the writes that come from now on waiting, or lets them through in their order. Gives how many wait. */
    holdWrites: (call: Call<State, z.input<typeof holding>>) => {
      const { state } = call;
      const body = readBody(holding, call);
      const waiting = state.held ?? [];
      state.held = body.release ? null : waiting;
      if (body.release) for (const release of waiting.splice(0)) release();
      return { waiting: waiting.length };
    },
  },
});
