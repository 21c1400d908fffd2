/*
 * Asks the card service whether a wallet may enrol and which banners to show it. The address is
 * first turned into its key, which both names the cache entry and goes into the request, so
 * different spellings of a wallet share one answer if they have the same key. That answer is fresh
 * for ten minutes; after that, the next mount asks again.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { getCountryCodes } from '@/core/getCountryCodes';
import { getCampaignId, getSearchParams } from '@/core/links/campaign';
import { networkName } from '@/core/network';
import { readAnswer, readableItems } from '@/core/service/schemas';
import { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { postToCardService } from './postToCardService';

/**
 * Both languages are required. A single `banner` that lacks one makes the whole invite check
 * unfit, since `nullish` excuses only an absent banner.
 */
const textSchema = z.object({ en: z.string(), ru: z.string() });

const bannerSchema = z.object({
  id: z.number(),
  content: z.object({ action: textSchema, title: textSchema, subtitle: textSchema }),
  imageUrl: z.string().nullish(),
  /** In the service's web app. */
  path: z.string().nullish(),
});
/** A banner as the card service writes it. */
export type DataDrivenBanner = z.infer<typeof bannerSchema>;

const inviteSchema = z.object({
  /** The address may enrol. */
  allowed: z.boolean(),
  /** In place of the app's own card offer. */
  banner: bannerSchema.nullish(),
  settingsBanner: bannerSchema.nullish(),
  /** In place of any offer. */
  banners: readableItems(bannerSchema).nullish(),
  settingsBanners: readableItems(bannerSchema).nullish(),
});
export type AddressInviteCheck = z.infer<typeof inviteSchema>;

export async function fetchAddressInviteCheck(address: string, isTestnet: boolean): Promise<AddressInviteCheck> {
  // The wallet is parsed and written anew for the network asked about, not passed on as it came.
  // No token is sent, so the question can be asked before an enrolment.
  const question = {
    wallet: Address.parse(address).toString({ testOnly: isTestnet }),
    network: `ton-${networkName({ isTestnet })}`,
    region: getCountryCodes(),
    campaignId: getCampaignId(),
    campaignParams: getSearchParams(),
    dataDrivenBanners: true,
  };
  const { body } = await postToCardService('/v2/invite/wallet/check/v2', question, isTestnet);
  return readAnswer(inviteSchema, body, 'Invalid invite check');
}

function inviteQuery(address: Address | string, isTestnet: boolean) {
  // The network enters the query key only through this text. The hook passes an absent address as
  // an empty one, and an empty key keeps the query off.
  const key = addressKey(address, { isTestnet });
  return queryOptions({
    queryKey: queries.nuvela(key).invite,
    queryFn: () => fetchAddressInviteCheck(key, isTestnet),
    enabled: key !== '',
    staleTime: 600_000,
    refetchOnMount: true,
  });
}

/** What the card service's invite check says of a wallet. Nothing until it is known. */
export const useIsNuvelaInvited = (
  address: Address | string | undefined,
  isTestnet: boolean,
): AddressInviteCheck | undefined => useQuery(inviteQuery(address ?? '', isTestnet)).data;
