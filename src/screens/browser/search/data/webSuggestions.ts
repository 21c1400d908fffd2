import { useEffect, useState } from 'react';
import { z } from 'zod';
import { settings } from '@/core/settings';

/** One row of the panel below the search box. */
export interface BrowserSuggestion {
  url: string;
  title: string;
  /** Of a web app. */
  icon?: string;
  source: 'dapp' | 'web-search';
}

const MOST_ROWS = 4;

const googleAnswer = z.tuple([z.unknown(), z.array(z.string())], z.unknown());
const ddgAnswer = z.array(z.object({ phrase: z.string() })).min(1);

/** Half of an emoji, as a deletion can leave it, would make `encodeURIComponent` raise. */
const encode = (text: string) => encodeURIComponent(text.replace(/[\ud800-\udfff]/gu, '\ufffd'));

export const searchPageUrl = (text: string, engine: string): string =>
  `${engine === 'google' ? `${settings.GOOGLE_SEARCH_URL}/search` : `${settings.DUCKDUCKGO_URL}/`}?q=${encode(text)}`;

const searchRow = (title: string, engine: string, searched = title): BrowserSuggestion => ({
  url: searchPageUrl(searched, engine),
  title,
  source: 'web-search',
});

async function ask(url: string, signal: AbortSignal): Promise<unknown> {
  const response = await fetch(url, { signal });
  if (!response.ok) throw new Error(`The search engine answered with status ${response.status}`);
  return response.json().catch(() => null);
}

const rowTexts = (query: string, suggested: string[] | undefined) =>
  suggested ? [...new Set([query, ...suggested])].slice(0, MOST_ROWS) : [];

async function fetchBrowserSuggestionsGoogle(query: string, signal: AbortSignal) {
  const answer = await ask(`${settings.GOOGLE_SUGGEST_URL}/complete/search?q=${encode(query)}&client=firefox`, signal);
  // The calculator's result is nothing to search for.
  const isResult = (text: string) => text.startsWith('= ') && !query.startsWith('=');
  const texts = rowTexts(query, googleAnswer.safeParse(answer).data?.[1]);
  return texts.map((text) => searchRow(text, 'google', isResult(text) ? query : text));
}

async function fetchBrowserSuggestionsDDG(query: string, signal: AbortSignal) {
  const answer = await ask(`${settings.DUCKDUCKGO_URL}/ac/?kl=wt-wt&q=${encode(query)}`, signal);
  const phrases = ddgAnswer.safeParse(answer).data?.map(({ phrase }) => phrase);
  return rowTexts(query, phrases).map((text) => searchRow(text, 'ddg'));
}

/** No rows for an answer of another shape. Raises when the request fails. */
export const fetchSuggestions = (query: string, engine: string, signal: AbortSignal): Promise<BrowserSuggestion[]> =>
  (engine === 'google' ? fetchBrowserSuggestionsGoogle : fetchBrowserSuggestionsDDG)(query, signal);

const none: BrowserSuggestion[] = [];

/** The engine's suggestions for the newest text that it has answered. Where it fails, one row searches for the text. */
export function useBrowserWebSearchSuggestions(text: string, engine: string): BrowserSuggestion[] {
  const [rows, setRows] = useState(none);
  useEffect(() => {
    if (text === '') return setRows(none);
    const outdated = new AbortController();
    fetchSuggestions(text.trim(), engine, outdated.signal)
      .catch(() => [searchRow(text, engine)])
      .then((answer) => outdated.signal.aborted || setRows(answer));
    return () => outdated.abort();
  }, [text, engine]);
  return text === '' ? none : rows;
}
