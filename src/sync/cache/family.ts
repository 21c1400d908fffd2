import type { QueryKey } from '@tanstack/react-query';

export type NetworkName = 'mainnet' | 'testnet';
/** Solana's test network has a name of its own. */
export type SolanaNetworkName = 'mainnet' | 'devnet';

/** Data of TON accounts, in the order in which it is read again when nobody can say what changed. */
export const chainKinds = ['account', 'history', 'holdings'] as const;
type ChainKind = (typeof chainKinds)[number];

interface Declaration<Name extends string> {
  /** Kept on the device for the next run. A function gives what is kept of an answer. */
  saved?: true | ((answer: never) => unknown);
  /** What the user has entered. Its form never changes, and it outlives an update of the app. */
  isOwn?: true;
  /** Set for answers that only the block stream keeps fresh. */
  chain?: ChainKind;
  /** The service takes it from an index of its own, which gets a block some seconds after the stream has named it. */
  isIndexed?: true;
  /** The value that names the TON account whose transactions change the answer. */
  whose?: Name;
  /** In place of "the block touched `whose`". Runs at every block, so it compares and looks up, no more. */
  isChangedBy?: (touched: ReadonlySet<string>, values: Record<Name, string>, answer: never) => boolean;
}

type Names<Pattern> = Pattern extends `${string}:${infer Rest}`
  ? Rest extends `${infer Name}/${string}`
    ? [Name, ...Names<Rest>]
    : [Rest]
  : [];
type Value<Name> = Name extends 'network' ? NetworkName : Name extends 'cluster' ? SolanaNetworkName : string;
type Values<List> = { [Index in keyof List]: Value<List[Index]> };

const families: { parts: string[]; declaration: Declaration<string> }[] = [];
const isValue = (part: string) => part.startsWith(':');

/**
 * Declares the answers whose keys begin as the pattern says, and gives the function that makes such a key from the
 * pattern's values. Where several patterns fit a key, the longest holds.
 */
export function family<Pattern extends string>(
  pattern: Pattern,
  declaration: Declaration<Names<Pattern>[number]> = {},
): (...values: Values<Names<Pattern>>) => readonly string[] {
  const parts = pattern.split('/');
  families.push({ parts, declaration });
  families.sort((a, b) => b.parts.length - a.parts.length);
  return (...values) => {
    let next = 0;
    return parts.map((part) => (isValue(part) ? (values as string[])[next++]! : part));
  };
}

/** What its family says of one answer. Of a key without a family: nobody's, and not saved. */
export interface About extends Pick<Declaration<string>, 'saved' | 'isOwn' | 'chain' | 'isIndexed'> {
  /** A TON address, as keys name it. */
  owner?: string;
  isChangedBy(touched: ReadonlySet<string>, answer: unknown): boolean;
}

/** Knows only the families that are declared by now: others call `about` of `queries.ts`. */
export function lookUpFamily(key: QueryKey): About {
  const fits = (part: string, index: number) => (isValue(part) ? index < key.length : part === key[index]);
  const { parts = [], declaration = {} } = families.find(({ parts }) => parts.every(fits)) ?? {};
  const { saved, isOwn, chain, isIndexed, whose, isChangedBy } = declaration;
  const values: Record<string, string> = Object.fromEntries(
    parts.flatMap((part, index) => (isValue(part) ? [[part.slice(1), String(key[index])]] : [])),
  );
  const owner = whose && values[whose];
  return {
    saved,
    isOwn,
    chain,
    isIndexed,
    owner,
    isChangedBy: (touched, answer) =>
      isChangedBy ? isChangedBy(touched, values, answer as never) : owner !== undefined && touched.has(owner),
  };
}
