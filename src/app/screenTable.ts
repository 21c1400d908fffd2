import type { ComponentType } from 'react';
import { UnbuiltFragment } from './UnbuiltFragment';
import type { Unbuilt } from './unbuilt';

// biome-ignore lint/suspicious/noExplicitAny: a screen may name the properties that the navigator hands it.
type Screen = ComponentType<any>;

/**
 * The screens of some names, save those that are still to come. Each is a function, so that a start runs only the
 * modules of the screens that it shows.
 */
export type ScreenTable<Name extends string> = { readonly [Built in Exclude<Name, Unbuilt>]: () => Screen };

export const screenOf = <Name extends string>(table: ScreenTable<Name>, name: Name): Screen =>
  (table as Partial<Record<Name, () => Screen>>)[name]?.() ?? UnbuiltFragment;
