/*
 * Both reads post to the card service, check the body against a schema, and only then look at its
 * `ok`. A failed call, an answer that doesn't fit and a refusal each raise, so a caller gets whole
 * lists or an error.
 */
import type { z } from 'zod';
import { networkName } from '@/core/network';
import { UnreadableAnswerError } from '@/core/service/schemas';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { accountsListPublicSchema, accountsListResCodec } from './cardRecords';
import { postToCardService } from './postToCardService';

/** The holder's own list. One record that doesn't fit fails it whole. */
export async function fetchAccountsList(token: string, isTestnet: boolean) {
  const { body } = await postToCardService('/v2/account/list', { token }, isTestnet);
  // A refusal has to fit the schema too, or it is raised as unreadable and its `error` text is
  // lost.
  if (!fits(accountsListResCodec, body)) throw new UnreadableAnswerError('Invalid card list response');
  if (!body.ok) throw new Error(`Error fetching card list: ${body.error}`);
  return { accounts: body.list, prepaidCards: body.prepaidCards };
}

interface PublicListRequest {
  address: Address | string;
  solanaAddress?: string;
  isTestnet: boolean;
}

/** What anybody may know of a wallet's accounts. */
export async function fetchAccountsPublic({ address, solanaAddress, isTestnet }: PublicListRequest) {
  const ton = { network: `ton-${networkName({ isTestnet })}`, address: addressKey(address, { isTestnet }) };
  // With a Solana address both wallets go in one `wallets` list; without one, or with an empty
  // one, `network` and `address` stand at the top level of the request.
  const owner = solanaAddress ? { wallets: [ton, { network: 'solana', address: solanaAddress }] } : ton;
  const { body } = await postToCardService('/v2/public/accounts', { walletKind: 'quillon', ...owner }, isTestnet);
  if (!fits(accountsListPublicSchema, body)) throw new UnreadableAnswerError('Invalid public card list response');
  if (!body.ok) throw new Error(`Error fetching card list: ${body.error}`);
  return body.accounts;
}

/**
 * Only the verdict of the parse is used. Callers keep the body as it came, typed as the schema's
 * input, so nothing that a codec decodes reaches them.
 */
const fits = <Schema extends z.ZodType>(schema: Schema, body: unknown): body is z.input<Schema> =>
  schema.safeParse(body).success;
