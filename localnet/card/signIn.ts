/*
 * Signs a wallet in to the card service by its proofs. The body is parsed into a pair of a TON
 * entry and an optional Solana one, faultOf() checks both against the network that the host stands
 * for, and a token is issued for the user of the TON address. Success and refusal alike go into
 * the log of sign-ins.
 */
import { base58 } from '@scure/base';
import { z } from 'zod';
import { Address } from '@/ton/address';
import { fromHex } from '@/ton/bytes';
import { appOrigin } from '../hosts';
import { addressText } from '../requests';
import type { Call } from '../service';
import { verifyProof, verifySolanaProof } from '../tonconnect/verify';
import type { NetworkName } from '../world';
import { type CardService, issueToken, networkOfHost, userAt } from './users';

/**
 * The loose object keeps proof fields that aren't listed here, so they reach the verifier.
 */
const keyOf = <Proof extends z.ZodRawShape>(proof: Proof) =>
  z.object({
    kind: z.literal('tonconnect-v2'),
    wallet: z.literal('quillon'),
    config: z.object({
      address: z.string(),
      proof: z.looseObject({ payload: z.string(), publicKey: z.string(), ...proof }),
    }),
  });

const tonEntry = z.object({
  stack: z.literal('ton'),
  network: z.string(),
  key: keyOf({ walletStateInit: z.string() }),
  inviteId: z.string().optional(),
  invitationId: z.string().optional(),
});
const solanaEntry = z.object({ stack: z.literal('solana'), network: z.string(), key: keyOf({}) });

/** A software wallet sends both entries; a hardware wallet the first alone, and not in a list. */
const request = z.union([z.tuple([tonEntry, solanaEntry]), tonEntry.transform((entry) => [entry, undefined] as const)]);

export const siteOrigin = (network: NetworkName): string => appOrigin(network === 'testnet' ? 'cardStage' : 'card');

/** Why the proofs don't hold, or undefined. Any payload will do. */
function faultOf([ton, solana]: z.output<typeof request>, network: NetworkName, now: number): string | undefined {
  // The payload is given as its own expected value, so that comparison can't fail; domain and time
  // are still passed for checking.
  const expected = (payload: string) => ({ domain: new URL(siteOrigin(network)).host, now, payloads: [payload] });
  if (ton.network !== `ton-${network}`) return `It is for ${ton.network}`;
  const { address, proof } = ton.key.config;
  const verdict = verifyProof({ account: { ...proof, address }, proof }, expected(proof.payload));
  if (!verdict.ok) return verdict.reason;
  if (!solana) return;

  if (solana.network !== (network === 'testnet' ? 'solana-devnet' : 'solana-mainnet')) {
    return `It is for ${solana.network}`;
  }
  const { config } = solana.key;
  // The TON proof has its key in hex, Solana uses base58. Both Solana fields must equal the
  // converted key, which ties the two entries to one key pair.
  const key = base58.encode(fromHex(proof.publicKey));
  if (config.address !== key || config.proof.publicKey !== key) return 'The Solana address is of another key';
  const second = verifySolanaProof(config, expected(config.proof.payload));
  return second.ok ? undefined : `Solana: ${second.reason}`;
}

export function signIn({ world, state, host, body }: Call<CardService>) {
  const network = networkOfHost(host);
  // safeParse doesn't throw: a body of another shape leaves entries undefined and is refused with
  // a reason like a bad proof.
  const { data: entries } = request.safeParse(body);
  const reason = entries ? faultOf(entries, network, world.now()) : 'It is no request to sign in';
  if (!entries || reason) {
    state.log.signIns.push({ ok: false, network, reason });
    return { ok: false, error: reason };
  }
  const [{ key, inviteId, invitationId }, solana] = entries;
  const user = userAt(world, { network, address: Address.parse(key.config.address) }, 'need-phone');
  if (solana) user.solanaAddress = solana.key.config.address;
  // With a hardware wallet the second entry is undefined, so the list has one payload instead of
  // two.
  const payloads = entries.flatMap((entry) => (entry ? [entry.key.config.proof.payload] : []));
  state.log.signIns.push({ ok: true, network, address: addressText(user), payloads, inviteId, invitationId });
  return { ok: true, token: issueToken(user) };
}
