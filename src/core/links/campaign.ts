import { z } from 'zod';
import { tolerantRecord } from '../service/schemas';
import { readJson, sharedStoragePersistence } from '../stores/storage';

const CAMPAIGN_ID = 'campaignId-key';
const FORMER_CAMPAIGN_ID = 'branch-campaign';
const SEARCH_PARAMS = 'search-params';

// Anybody can write a link.
const LONGEST_NAME = 64;
const LONGEST_VALUE = 256;
/** What is kept stands in the address of each card page, and servers refuse a long one. In characters, as it stands there. */
const LONGEST_QUERY = 3000;

/** Texts by name. Without a prototype: a link may name anything. */
export type SearchParams = Readonly<Record<string, string>>;

/** Keeps what the query of a link says that opened the app. */
export function processSearchParams(params: SearchParams): void {
  const campaignId = Object.hasOwn(params, 'campaignId') && params.campaignId;
  if (campaignId && campaignId.length <= LONGEST_VALUE) storeCampaignId(campaignId);
  addSearchParams(params);
}

export const storeCampaignId = (id: string): void => sharedStoragePersistence.set(CAMPAIGN_ID, id);

export function getCampaignId(): string | undefined {
  const former = sharedStoragePersistence.getString(FORMER_CAMPAIGN_ID);
  if (former) {
    sharedStoragePersistence.delete(FORMER_CAMPAIGN_ID);
    storeCampaignId(former);
  }
  return sharedStoragePersistence.getString(CAMPAIGN_ID);
}

/** Later values replace earlier ones of the same name. */
export function addSearchParams(params: SearchParams): void {
  const known = new Map(Object.entries(getSearchParams()));
  for (const [name, value] of Object.entries(params)) {
    if (name.length > LONGEST_NAME || value.length > LONGEST_VALUE) continue;
    // The newest stand last.
    known.delete(name);
    known.set(name, value);
  }
  const pairs = [...known];
  let room = LONGEST_QUERY;
  const tooOld = pairs.findLastIndex((pair) => {
    room -= `${new URLSearchParams([pair])}&`.length;
    return room < 0;
  });
  sharedStoragePersistence.set(SEARCH_PARAMS, JSON.stringify(Object.fromEntries(pairs.slice(tooOld + 1))));
}

/** Deletes the parameters that have one of these texts in their name or value. */
export function deleteSearchParamsNaming(names: readonly string[]): void {
  const known = Object.entries(getSearchParams());
  const rest = known.filter((pair) => !names.some((name) => pair.join('=').includes(name)));
  if (rest.length < known.length) sharedStoragePersistence.set(SEARCH_PARAMS, JSON.stringify(Object.fromEntries(rest)));
}

/** The parameters of all links that have opened the app. */
export const getSearchParams = (): SearchParams =>
  Object.assign(Object.create(null), readJson(sharedStoragePersistence, SEARCH_PARAMS, tolerantRecord(z.string())));
