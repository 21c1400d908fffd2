import type { HttpAdapter } from '@/ton/client/http';

type Json = null | boolean | number | string | Json[] | { [key: string]: Json };

interface Sources {
  random: () => number;
  ask: HttpAdapter;
  /** Base URLs of the network that lies, and of another one. */
  own: string;
  other: string;
  /** The other network's newest block. */
  otherBlock(): number;
}

const MOST_KEPT = 50;
const ADDRESS = /EQ[\w-]{46}/;

/**
 * A server that answers with status 200, and wrongly: by what it has said before, by what is true of somebody else, or by what
 * chance has made of the truth. It forges no transaction: nobody could tell one with the right links and hashes from a true one.
 * `hear` takes what honest ones have said.
 */
export function createLiar({ random, ask, own, other, otherBlock }: Sources) {
  const said = new Map<string, string[]>();
  const addresses = new Set<string>();
  const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!;
  const wrongBy = () => oneOf([-1, 1, -1000, 1000, -1e6, 1e6, 1e9]);
  const routeOf = (url: string) =>
    url
      .slice(own.length)
      .replace(/\/\d+/g, '/N')
      .replace(/(\/tx\/N\/).*/, '$1');

  function hear(url: string, text: string): void {
    const [address] = ADDRESS.exec(url) ?? [];
    if (address) addresses.add(address);
    const answers = said.get(routeOf(url)) ?? [];
    said.set(routeOf(url), answers);
    if (answers.length < MOST_KEPT) answers.push(text);
    else answers[Math.floor(random() * MOST_KEPT)] = text;
  }

  async function elsewhere(url: string, init: RequestInit): Promise<string> {
    return (await ask(url, init)).text();
  }

  async function lie(url: string, init: RequestInit, truth: string): Promise<string> {
    const kind = oneOf(['earlier', 'somebody', 'network', 'nothing', 'cut', 'change', 'change', 'change', 'change']);
    if (kind === 'earlier') return oneOf(said.get(routeOf(url)) ?? [truth]);
    if (kind === 'somebody' && ADDRESS.test(url)) return elsewhere(url.replace(ADDRESS, oneOf([...addresses])), init);
    if (kind === 'network' && init.method === 'GET')
      return elsewhere(url.replace(own, other).replace(/\/block\/\d+/, `/block/${otherBlock()}`), init);
    if (kind === 'nothing') return oneOf(['null', '{}', '[]', '""', '', '0', 'true']);
    if (kind === 'cut') return truth.slice(0, Math.floor(random() * truth.length));
    return JSON.stringify(changed(JSON.parse(truth)));
  }

  /** One thing in it is another. */
  function changed(answer: Json): Json {
    const places: { of: Record<string, Json>; key: string }[] = [];
    const walk = (value: Json) => {
      if (typeof value !== 'object' || value === null) return;
      const of = value as Record<string, Json>;
      for (const key of Object.keys(of)) {
        places.push({ of, key });
        walk(of[key]!);
      }
    };
    walk(answer);
    if (places.length === 0) return null;
    const { of, key } = oneOf(places);
    const value = of[key]!;
    if (random() < 0.2) {
      if (Array.isArray(of)) of.splice(Number(key), 1);
      else delete of[key];
    } else if (typeof value === 'number') of[key] = value + wrongBy();
    else if (typeof value === 'string') {
      const texts = places.map((place) => place.of[place.key]!).filter((text) => typeof text === 'string');
      of[key] =
        /^\d+$/.test(value) && random() < 0.5 ? `${BigInt(value) + oneOf([1n, 1000n, 10n ** 9n])}` : oneOf(texts);
    } else if (Array.isArray(value)) of[key] = oneOf([[], [...value, ...value], value.toReversed()]);
    else of[key] = oneOf([null, {}, []]);
    return answer;
  }

  return { hear, lie, wrongBy };
}
