/*
 * Asks the card service whether the IBAN promo is on for a wallet, and keeps the answer in the
 * query cache for the address. The query looks up the wallet's token, posts it and checks the
 * reply against a schema; the hook passes on just the cached data.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { readAnswer } from '@/core/service/schemas';
import { queries } from '@/sync/cache/queries';
import { refusalSchema } from '@/sync/card/cardRecords';
import { openNuvelaToken } from '@/sync/card/nuvelaToken';
import { useOwner } from '@/sync/card/polling';
import { postToCardService } from '@/sync/card/postToCardService';
import type { Address } from '@/ton/address';

const answerSchema = z.union([z.object({ ok: z.literal(true), enabled: z.boolean() }), refusalSchema]);

export interface IbanPromoState {
  enabled: boolean;
}

export async function fetchIbanPromo(token: string, isTestnet: boolean) {
  const { body } = await postToCardService('/v2/promo/iban', { token }, isTestnet);
  return readAnswer(answerSchema, body, 'Failed to fetch IBAN promo');
}

export const nuvelaIbanQuery = (address: string, { isTestnet }: Network) =>
  queryOptions({
    queryKey: queries.nuvela(address).iban,
    // Without a token no request is made. That case and a refusal both end as `{ enabled: false
    // }`, which is cached for the hour as a real answer is. A request that throws makes the query
    // fail instead.
    queryFn: async (): Promise<IbanPromoState> => {
      const token = openNuvelaToken(address);
      const answer = token ? await fetchIbanPromo(token, isTestnet) : undefined;
      return answer?.ok ? answer : { enabled: false };
    },
    enabled: address !== '',
    staleTime: 3_600_000,
    refetchOnWindowFocus: true,
  });

/** Whether the card service offers a wallet's holder a bank account number. Undefined until it is known. */
export const useNuvelaIban = (address: Address | string | undefined): IbanPromoState | undefined =>
  useQuery(nuvelaIbanQuery(useOwner(address), useNetwork())).data;
