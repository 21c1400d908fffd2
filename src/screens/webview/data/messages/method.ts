import type { z } from 'zod';
import { warn } from '@/core/log';
import type { PageMessage } from '@/platform/pageView/types';
import type { PageCall } from './pageCall';
import type { PageHost } from './pageHost';

/** One call of a page, with its host. */
export interface Asked extends Pick<PageMessage, 'address' | 'reply'> {
  call: PageCall;
  host: PageHost;
}

export type Method = (asked: Asked) => unknown;

/** Arguments that the schema refuses change nothing. */
export const withArgs =
  <Args>(schema: z.ZodType<Args>, run: (args: Args, asked: Asked) => unknown): Method =>
  (asked) => {
    const args = schema.safeParse(asked.call.data.args ?? {});
    return args.success ? run(args.data, asked) : warn(`Invalid arguments of ${asked.call.data.name}`);
  };
