import { z } from 'zod';
import { errorText } from '@/core/log';

export type EngineAnswer = { type: 'ok'; data: unknown } | { type: 'error'; message: string };

const requestCodec = z.object({ name: z.string(), args: z.unknown().optional() });

/** The methods that one channel offers to a page. */
export class InjectEngine {
  readonly #methods = new Map<string, (args: unknown) => Promise<unknown>>();

  /** The host picks the form of its answers by the name. */
  constructor(readonly name?: string) {}

  registerMethod<Args extends z.ZodType, Result extends z.ZodType>(
    name: string,
    argumentCodec: Args,
    resultCodec: Result,
    handler: (args: z.output<Args>) => Promise<z.output<Result>>,
  ): this {
    this.#methods.set(name, async (args) => {
      const decoded = argumentCodec.safeParse(args);
      if (!decoded.success) throw new Error('Invalid arguments');
      return z.encode(resultCodec, await handler(decoded.data));
    });
    return this;
  }

  /** Runs a page's `{name, args}`. Never raises. */
  async execute(data: unknown): Promise<EngineAnswer> {
    try {
      const request = requestCodec.safeParse(data).data;
      const method = request && this.#methods.get(request.name);
      if (!method) throw new Error('Unknown method');
      return { type: 'ok', data: await method(request.args) };
    } catch (error) {
      return { type: 'error', message: errorText(error) };
    }
  }
}
