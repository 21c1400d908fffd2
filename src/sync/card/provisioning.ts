/*
 * Gets from the card service what a phone's wallet needs to take a card. One call lists the cards;
 * for a single card, `issuerOf` binds its id and the holder's token, and the `CardIssuer` it
 * returns passes on each wallet's request and checks the answer. Nothing is stored here, so each
 * request goes to the service anew.
 */
import { z } from 'zod';
import { readAnswer } from '@/core/service/schemas';
import type { CardIssuer } from '@/platform/walletPay.types';
import { fetchAccountsList } from './fetchAccounts';
import { postToCardService } from './postToCardService';

const text = z.string();

/**
 * `ok` has to be true itself, so a refusal fits no better than a malformed list.
 */
const listSchema = z.object({
  ok: z.literal(true),
  cards: z.array(
    z.object({
      id: text,
      lastFourDigits: text,
      title: text,
      cardholderName: text,
      address: text.optional(),
      assetName: text.optional(),
      assetUrl: text.optional(),
    }),
  ),
});
export type ProvisioningCard = z.infer<typeof listSchema>['cards'][number];

/** The cards that a phone's wallet can take. */
export async function fetchApplePayCredentials(token: string, isTestnet: boolean): Promise<ProvisioningCard[]> {
  const { body } = await postToCardService('/v2/card/provisioning/list', { token }, isTestnet);
  return readAnswer(listSchema, body, 'Invalid provisioning list').cards;
}

/**
 * This and the Apple schema don't look at `ok`: an answer counts once its required texts are
 * there, and zod drops the keys not named here.
 */
const googleSchema = z.object({
  network: text,
  opaquePaymentCard: text,
  userAddress: z.object({
    name: text,
    addressOne: text,
    addressTwo: text.optional(),
    administrativeArea: text,
    locality: text,
    countryCode: text,
    postalCode: text,
    phoneNumber: text,
  }),
});
const appleSchema = z.object({ encryptedPassData: text, activationData: text, ephemeralPublicKey: text });

export interface CardHolder {
  token: string;
  isTestnet: boolean;
}

/** The card service as the issuer of one card. Without a `paymentNetwork` it is looked up. */
export function issuerOf(cardId: string, { token, isTestnet }: CardHolder, paymentNetwork?: string): CardIssuer {
  async function ask<Schema extends z.ZodType>(wallet: 'google' | 'apple', request: object, schema: Schema) {
    // `token` and `cardId` come after the spread, so a field of the same name in the wallet's
    // request can't replace them.
    const { body } = await postToCardService(
      `/v2/card/provisioning/${wallet}`,
      { ...request, token, cardId },
      isTestnet,
    );
    const answer = schema.safeParse(body);
    // A refusal sent with a 2xx status and a malformed answer end in the same message; a failed
    // call has already raised its own error.
    if (!answer.success) throw new Error('Failed to fetch provisioning data');
    return answer.data;
  }

  async function lookUpNetwork(): Promise<string> {
    const { accounts, prepaidCards } = await fetchAccountsList(token, isTestnet);
    // Accounts may come without `cards`, and prepaid cards stand in a list of their own, so both
    // are joined before the search by id.
    const card = [...accounts.flatMap(({ cards = [] }) => cards), ...prepaidCards].find(({ id }) => id === cardId);
    // A card that names no `schema` is treated like one that isn't in the list.
    if (!card?.schema) throw new Error('Unknown card');
    return card.schema;
  }

  return {
    forGoogle: (wallet) => ask('google', wallet, googleSchema),
    forApple: (challenge) => ask('apple', challenge, appleSchema),
    async networkForApple() {
      // An empty `paymentNetwork` is looked up as well, which costs a call for the whole account
      // list.
      const network = paymentNetwork || (await lookUpNetwork());
      // Only one name is translated: "mc" becomes "mastercard", while "visa" would pass through
      // unchanged.
      return network === 'mc' ? 'mastercard' : network;
    },
  };
}
