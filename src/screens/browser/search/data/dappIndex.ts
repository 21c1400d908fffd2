import { domainOf } from '@/core/links/domains';
import { normalizeUrl } from '@/core/links/urls';
import { Trie } from '@/core/trie';
import type { BrowserSuggestion } from './webSuggestions';
import type { WellKnownDApp } from './wellKnownDApps';

interface Connected {
  name: string;
  url: string;
  iconUrl?: string;
}

/** Gives the web apps whose name, later word of the name, host or address begins with a text. */
export type DAppIndex = (text: string) => BrowserSuggestion[];

/** An app names itself, and the tree is walked by recursion. So only this much of a name, word or query counts. */
const cut = (text: string) => text.slice(0, 200);

/** Of two apps with one address, the first counts. */
export function buildDAppIndex(connected: readonly Connected[], builtIn: readonly WellKnownDApp[]): DAppIndex {
  const tree = new Trie();
  const addresses = new Set<string>();
  /** A word doesn't give its address back: that may hold "_", and has lost its capitals. */
  const appsOfWord = new Map<string, BrowserSuggestion[]>();

  for (const app of [...connected.map(({ name, url, iconUrl }) => ({ title: name, url, icon: iconUrl })), ...builtIn]) {
    const { url, title } = app;
    if (addresses.has(url)) continue;
    addresses.add(url);
    const entry: BrowserSuggestion = { ...app, source: 'dapp' };
    const host = domainOf(normalizeUrl(url) ?? url);
    const beginnings = [title, ...cut(title).split(' ').slice(1), ...(host ? [host] : [])];
    for (const text of [url, ...beginnings.map((beginning) => `${beginning}_${url}`)]) {
      const word = cut(text).toLocaleLowerCase();
      tree.insert(word);
      appsOfWord.set(word, [...(appsOfWord.get(word) ?? []), entry]);
    }
  }

  return (text) => {
    const query = cut(text.trim()).toLocaleLowerCase();
    return query ? [...new Set(tree.find(query).flatMap((word) => appsOfWord.get(word) ?? []))] : [];
  };
}
