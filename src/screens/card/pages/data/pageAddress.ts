import type { SearchParams } from '@/core/links/campaign';
import { parseUrl } from '@/core/links/urls';
import type { ExchangesParams, NuvelaAppParams } from '@/navigation/params/card';
import { EXCHANGES_PAGE, namesExchanges } from '@/sync/card/exchangesPage';
import { QueryAPI } from '../../../webview/data/messages/queryApi';

/** The settings that the card service's pages follow. */
export interface PageLooks {
  lang: string;
  currency: string;
  themeStyle: 'light' | 'dark';
  bounceable: boolean;
}

type Pair = [name: string, value: string];

/** Where the web app shows a target. `linkParams` are those of all links that have opened the app. */
export function cardPageAddress(
  origin: string,
  target: NuvelaAppParams,
  looks: PageLooks,
  linkParams: SearchParams,
): string {
  const page = pageAt(origin, pathOf(target));
  const ofTarget = 'query' in target ? Object.entries(target.query).filter(([, value]) => value) : [];
  const query = queryOf([
    ...page.searchParams,
    ...pairsOf(looks),
    ['bounceable', String(looks.bounceable)],
    ...ofTarget,
    // A link meant its payment once. Kept for good, it would open in the place of every list.
    ...Object.entries(linkParams).filter(([name]) => name !== 'transactionId'),
  ]);
  // The host reads a fragment as part of the query.
  const fragment = [...new URLSearchParams(page.hash)].some(steersHost) ? '' : page.hash;
  return `${page.origin}${page.pathname}?${query}${fragment}`;
}

export const landingAddress = (origin: string, looks: PageLooks, linkParams: SearchParams): string =>
  cardPageAddress(origin, { type: 'path', path: '/about', query: {} }, looks, linkParams);

export function exchangesAddress(origin: string, params: ExchangesParams, looks: PageLooks): string {
  const chain = params.type === 'solana-wallet' ? 'SOL' : 'TON';
  return `${origin}/${EXCHANGES_PAGE}?${queryOf([...depositOf(params), ['chain', chain], ...pairsOf(looks)])}`;
}

function depositOf(params: ExchangesParams): Pair[] {
  if (params.type !== 'nuvela') {
    const { address, ticker, tokenContract } = params;
    return [['address', address], ['ticker', ticker], ...filled({ tokenContract })];
  }
  const { address, cryptoCurrency } = params.nuvelaAccount;
  return filled({ address, tokenContract: cryptoCurrency?.tokenContract, ticker: cryptoCurrency?.ticker });
}

const filled = (record: Record<string, string | null | undefined>) =>
  Object.entries(record).filter((pair): pair is Pair => !!pair[1]);

const pairsOf = ({ lang, currency, themeStyle }: PageLooks): Pair[] =>
  Object.entries({ lang, currency, theme: 'nuvela', 'theme-style': themeStyle });

const steering: readonly string[] = Object.values(QueryAPI);
const steersHost = ([name]: Pair) => steering.includes(name);

/** Anybody can write a link, and its parameters are kept for good: none may close the screen or open a site. */
const queryOf = (pairs: Pair[]) => new URLSearchParams(pairs.filter((pair) => !steersHost(pair))).toString();

/**
 * The page gets the token, so a path that leads to another origin opens the root instead. So does one to the exchanges
 * page.
 */
function pageAt(origin: string, path: string): URL {
  const root = new URL(origin);
  const page = parseUrl(path, origin);
  return page?.origin === root.origin && !namesExchanges(page) ? page : root;
}

function pathOf(target: NuvelaAppParams): string {
  const id = 'id' in target ? encodeURIComponent(target.id.toWellFormed()) : '';
  switch (target.type) {
    case 'account':
      return `/account/${id}`;
    case 'accounts':
      return '/accounts';
    case 'prepaid':
      return `/card-prepaid/${id}`;
    case 'card':
      return `/card/${id}`;
    case 'createCard':
      return `/create/product/${id}`;
    case 'create':
      return '/create';
    case 'invite':
    case 'invitation':
      return '/';
    case 'transactions':
      return '/transactions';
    case 'transaction':
      return `/transaction/${id}`;
    case 'path':
      return target.path.startsWith('/') ? target.path : `/${target.path}`;
    case 'topup':
      return `/account/${id}/deposit`;
    case 'settings':
      return '/user/settings';
  }
}
