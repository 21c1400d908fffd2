import type { AnyService } from './respond';
import { type Call, Refusal, stateOf } from './service';
import { services } from './services/all';
import type { World } from './world';

type Intersection<U> = (U extends unknown ? (one: U) => void : never) extends (all: infer I) => void ? I : never;
type ControlsOf<S> = S extends { controls: infer C } ? C : never;
type Controls = Intersection<ControlsOf<(typeof services)[number]>>;
type Calls<C> = {
  [Name in keyof C]: C[Name] extends (call: infer Given) => infer Answer
    ? Given extends { body: infer Body }
      ? (...body: object extends Body ? [Body?] : [Body]) => Promise<Awaited<Answer>>
      : () => Promise<Awaited<Answer>>
    : never;
};

/** Every control of every service, called in process: `await control.fund({ address, amount: '1' })`. */
export type Control = Calls<Controls> & { reset(): Promise<object> };

type Run = (name: string, body: unknown) => Promise<unknown>;

/** `reset` is missing where a world is still being made. */
export function createRun(world: () => World, reset?: () => Promise<void>): Run {
  const all: readonly AnyService[] = services;
  const known = new Map(
    all.flatMap((one) => Object.entries(one.controls ?? {}).map(([name, run]) => [name, { one, run }])),
  );
  return async (name, body = {}) => {
    if (name === 'reset' && reset) {
      await reset();
      return {};
    }
    const found = known.get(name);
    if (!found) throw new Refusal(404, `There is no control "${name}"`);
    if (typeof body !== 'object' || body === null || Array.isArray(body))
      throw new Refusal(400, 'A control takes an object');
    const call = { state: stateOf(world(), found.one), world: world(), body } as Call<unknown>;
    return found.run(call);
  };
}

export const createControl = (run: Run): Control =>
  new Proxy({} as Control, {
    // A promise is expected to have `then`; a control of that name would make this object one.
    get: (_target, name) =>
      typeof name === 'string' && name !== 'then' ? (body: unknown) => run(name, body) : undefined,
  });
