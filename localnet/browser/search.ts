/*
 * Stands in for two search engines with a fixed list of phrases and a plain results page. Both
 * engines share the same helpers and differ in the shape of their suggestions: one answers with
 * the query and a list, the other with a list of objects.
 */
import { escapeHtml, htmlPage } from '../pages/htmlPage';
import { type Call, service } from '../service';

const phrases = [
  'app store',
  'apple pie',
  'application key',
  'apricot',
  'chess openings',
  'jetton',
  'recovery phrase',
  'sample app',
  'staking rewards',
  'ton connect',
  'ton dns',
  'ton explorer',
  'wallet address',
  'weather',
];

const queryOf = ({ query }: Call<null>) => query.get('q') ?? '';

/**
 * Phrases are lower case, so only the typed text is lowered: "Apr" finds "apricot". Empty text
 * gives nothing, though every phrase would match it.
 */
const suggest = (text: string) => (text ? phrases.filter((phrase) => phrase.startsWith(text.toLowerCase())) : []);

function calculate(text: string): string[] {
  // Only sums of whole numbers pass, so "2 + 3" gives "= 5" and "2" alone gives nothing. BigInt
  // ignores the spaces left by the split and keeps long sums exact.
  const terms = /^\d+( *\+ *\d+)+$/.test(text) && text.split('+');
  return terms ? [`= ${terms.reduce((sum, term) => sum + BigInt(term), 0n)}`] : [];
}

const resultsPage = (engine: string) => (call: Call<null>) =>
  htmlPage({
    title: `${queryOf(call)} at ${engine}`,
    body: `<h2>${engine}</h2><p>Results for <b>${escapeHtml(queryOf(call))}</b></p>
<h2>This page</h2><p>The local network serves it in place of the real one.</p>`,
  });

/** Both search engines, each under a path of its own. */
export const search = service({
  name: 'search',
  host: 'search',
  state: () => null,
  routes: {
    'GET /google/complete/search': (call) => [queryOf(call), [...calculate(queryOf(call)), ...suggest(queryOf(call))]],
    'GET /google/search': resultsPage('Google'),
    'GET /ddg/ac/': (call) => suggest(queryOf(call)).map((phrase) => ({ phrase })),
    'GET /ddg/': resultsPage('DuckDuckGo'),
  },
});
