/*
 * Reads the events of one card page by page and offers them to screens as a paged list. A page is
 * fetched with the wallet's stored token, and its cursor is kept on the entries themselves, from
 * where the next read takes it. Events stay `unknown` throughout, so whoever shows them has to
 * check their shape.
 */
import { type Network, useNetwork } from '@/core/network';
import { type Page, type PagedList, pagedQuery, usePagedQuery } from '@/sync/cache/pagedQuery';
import { queries } from '@/sync/cache/queries';
import { guardRead } from '@/sync/card/guardRead';
import { openNuvelaToken } from '@/sync/card/nuvelaToken';
import { accepted, postToCardService } from '@/sync/card/postToCardService';

const PAGE_SIZE = 40;

interface EventsRequest {
  cardId: string;
  token: string;
  cursor?: string;
  limit?: number;
  order?: 'asc' | 'desc';
}

export interface CardEventsPage {
  hasMore: boolean;
  lastCursor?: string;
  /** As the service sends them. */
  data: unknown[];
}

export async function fetchCardsTransactions(request: EventsRequest, isTestnet: boolean): Promise<CardEventsPage> {
  const { cardId, token, cursor, limit = PAGE_SIZE, order } = request;
  const answer = await postToCardService('/v2/card/events', { cardId, token, cursor, limit, order }, isTestnet);
  const { data } = accepted<{ data?: { events?: unknown[]; more?: boolean; cursor?: string } }>(
    answer,
    'Error fetching events',
  );
  // An answer without data becomes an empty page without a cursor, which ends the feed.
  return { hasMore: data?.more ?? false, lastCursor: data?.cursor, data: data?.events ?? [] };
}

export interface CardEvent {
  event: unknown;
  /** Where the feed goes on after the page that it came with. */
  cursor?: string;
}

/** Empty for a wallet that isn't enrolled. The cursor alone says whether there is more. */
export const cardEventsQuery = (address: string, cardId: string, { isTestnet }: Network) =>
  pagedQuery<CardEvent, string>({
    queryKey: queries.nuvela(address).notifications(cardId),
    async readPage(cursor): Promise<Page<CardEvent>> {
      const token = openNuvelaToken(address);
      if (!token) return { entries: [], hasMore: false };
      // The first page has no cursor yet; null becomes undefined to fit the request's type.
      const request = { cardId, token, cursor: cursor ?? undefined, order: 'desc' } as const;
      const read = { address, token, place: 'useCardTransactions:fetchCardsTransactions', extra: { cardId } };
      const { data, lastCursor } = await guardRead(fetchCardsTransactions(request, isTestnet), read);
      // Every entry of a page carries the same cursor. A page without events ends the feed even if
      // it has a cursor, as there would be no entry to keep it on.
      return {
        entries: data.map((event) => ({ event, cursor: lastCursor })),
        hasMore: !!lastCursor && data.length > 0,
      };
    },
    // The last entry belongs to the newest page read, so its cursor is the one to go on from. Null
    // for an empty list.
    cursorAfter: (entries) => entries.at(-1)?.cursor ?? null,
    pageSize: PAGE_SIZE,
  });

/** What happened to one card, newest first. */
export const useCardTransactions = (address: string, cardId: string): PagedList<CardEvent> =>
  usePagedQuery(cardEventsQuery(address, cardId, useNetwork()));
