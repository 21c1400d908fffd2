import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { Cell } from '@/ton/cell/Cell';
import { readBody, readPart } from '../requests';
import { type Call, service } from '../service';
import { type Verdict, verifyData, verifyDomain, verifyProof, verifySign } from './verify';

const expectedOf = ({ origin, world }: Call<unknown>) => ({ domain: new URL(origin).host, now: world.now() });

/** The server behind each sample site. Its domain is the one that it is asked at. */
export const verifier = service({
  name: 'verifier',
  host: ['webApp', 'page', 'allowedPage', 'foreignPage', 'extension'],
  /** The payloads that it has given out. */
  state: (): string[] => [],
  routes: {
    'POST /verify/payload': ({ state }) => {
      // With a blank and a "%", which have to come through a link unharmed.
      const payload = `100% fresh ${randomBytes(12).toString('hex')}`;
      state.push(payload);
      return { payload };
    },
    'POST /verify/proof': (call) => verifyProof(call.body, { ...expectedOf(call), payloads: call.state }),
    'POST /verify/data': (call) => verifyData(call.body, expectedOf(call)),
    'POST /verify/domain': (call) => verifyDomain(call.body, expectedOf(call)),
    'POST /verify/sign': ({ body }) => verifySign(body),
    'POST /verify/transaction': (call): Verdict => {
      const { result } = readBody(z.object({ result: z.string() }), call);
      const hash = readPart('result', () => Cell.fromBase64(result).hash());
      const isFound = Object.values(call.world.ton).some((chain) => chain.executed(hash));
      return isFound ? { ok: true } : { ok: false, reason: 'No transaction has this message' };
    },
  },
});
