import { base58 } from '@scure/base';
import { z } from 'zod';
import { Address } from '@/ton/address';
import { Refusal } from './service';
import type { NetworkName, World } from './world';

/** As long as a timer can wait. */
export const milliseconds = z.number().min(0).max(0x7fffffff);

/** The body of a request, if it has the shape that the route asks for. */
export function readBody<Schema extends z.ZodType>(schema: Schema, { body }: { body: unknown }): z.output<Schema> {
  const { success, data, error } = schema.safeParse(body);
  if (success) return data;
  const [issue] = error.issues;
  throw new Refusal(400, `The body is not right at "${issue?.path.join('.')}": ${issue?.message}`);
}

/** Reads one part of a request; what can't be read is the caller's fault. */
export function readPart<T>(what: string, parse: () => T): T {
  try {
    return parse();
  } catch {
    throw new Refusal(400, `Unreadable ${what}`);
  }
}

export interface Located {
  address: Address;
  network: NetworkName;
}

/** An address and its network, which is testnet if the text's own flag or the request says so. */
export function readAddress(text: string | undefined, isTestnet = false): Located {
  try {
    const isTestOnly = text!.includes(':') ? false : Address.parseFriendly(text!).isTestOnly;
    return { address: Address.parse(text!), network: isTestnet || isTestOnly ? 'testnet' : 'mainnet' };
  } catch {
    throw new Refusal(400, `"${text}" is no address`);
  }
}

/** Whether a text is 32 bytes in Base58. */
export function isSolana(text: string): boolean {
  try {
    return base58.decode(text).length === 32;
  } catch {
    return false;
  }
}

/** The form in which the services name accounts: bounceable, with the network's flag. */
export const addressText = ({ address, network }: Located): string =>
  address.toString({ testOnly: network === 'testnet' });

/** The `{net}` of a path. */
export function networkInPath({ network }: Record<string, string>): NetworkName {
  if (network === 'mainnet' || network === 'testnet') return network;
  throw new Refusal(404, `There is no network "${network}"`);
}

/** Keeps what was reported, for the control `received`. */
export function keep(world: World, name: string, body: unknown) {
  world.received.push({ name, at: world.now(), body });
  return {};
}
