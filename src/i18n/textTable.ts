import type { en } from './en';

type Table<Node> = { readonly [Name in keyof Node]: Node[Name] extends string ? string : Table<Node[Name]> };

/** The shape of every language's table. Write a table as one literal, or keys that English lacks go unnoticed. */
export type TextTable = Table<typeof en>;
