/*
 * Checks push registrations and collects events, handing both to `keep`, which stores them in the
 * world under a name.
 */
import { z } from 'zod';
import { Address } from '@/ton/address';
import { fromBase64 } from '@/ton/bytes';
import { isSolana, keep, readBody } from '../requests';
import { Refusal, service } from '../service';

/**
 * The parser throws on malformed text, which counts as no here. Addresses outside workchain 0 are
 * refused too.
 */
function isTon(text: string): boolean {
  try {
    return Address.parseFriendly(text).address.workChain === 0;
  } catch {
    return false;
  }
}

/**
 * A loose object keeps fields it doesn't know, so tests see them too. Even positions hold TON
 * addresses and odd ones Solana, so an odd count fails and an empty list passes.
 */
const registration = z.looseObject({
  token: z.string().min(1),
  appPublicKey: z.base64().refine((key) => fromBase64(key).length === 32, 'A public key has 32 bytes'),
  addresses: z
    .array(z.string())
    .refine(
      (all) => all.length % 2 === 0 && all.every((text, index) => (index % 2 ? isSolana(text) : isTon(text))),
      'Each account has a TON address, then a Solana address',
    ),
});

const collected = ['analytics', 'attribution', 'marketing'];

/** Push tokens and events of the app's installations. Tests read them with the control `received`. */
export const push = service({
  name: 'push',
  host: 'service',
  state: () => null,
  routes: {
    'POST /push/register': (call) => keep(call.world, 'push', readBody(registration, call)),
    'POST /events/:name': (call) => {
      const { name } = call.parameters;
      if (!collected.includes(name!)) throw new Refusal(404, `Nobody collects "${name}"`);
      // The event's body is kept without a check of its shape.
      return keep(call.world, name!, call.body);
    },
  },
});
