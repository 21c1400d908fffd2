import type { en } from './en';
import { translations } from './language';

type Paths<Node> = {
  [Name in keyof Node & string]: Node[Name] extends string ? Name : `${Name}.${Paths<Node[Name]>}`;
}[keyof Node & string];

/** The path of a text in the tables, such as "common.cancel". */
export type TextKey = Paths<typeof en>;

type TextAt<Key, Node = typeof en> = Key extends keyof Node
  ? Node[Key]
  : Key extends `${infer Name}.${infer Rest}`
    ? Name extends keyof Node
      ? TextAt<Rest, Node[Name]>
      : never
    : never;

type SlotsOf<Text> = Text extends `${string}{{${infer Slot}}}${infer Rest}` ? Slot | SlotsOf<Rest> : never;

/** The Russian text of this key names the fee, where the English doesn't. */
type SlotsFor<Key> = Key extends 'products.staking.info.depositFeeDescription' ? 'amount' : SlotsOf<TextAt<Key>>;

type Value = string | number | bigint;
type Values = Readonly<Record<string, Value>>;
/** A key known only as some `TextKey` can't say which values its text needs. */
type ValuesFor<Key extends TextKey> = TextKey extends Key
  ? [values?: Values]
  : [SlotsFor<Key>] extends [never]
    ? [values?: Values]
    : [values: Values & Readonly<Record<SlotsFor<Key>, Value>>];

/**
 * The text under `key` in the current language, its slots filled with `values` as they stand. Call it while drawing,
 * never while a module loads: the language may change.
 */
export function t<Key extends TextKey>(key: Key, ...[values]: ValuesFor<Key>): string {
  return translations.t(key as string, { replace: values });
}
