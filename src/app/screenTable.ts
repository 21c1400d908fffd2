import type { ComponentType } from 'react';
import { type LaterName, laterScreen } from './laterScreen';

// biome-ignore lint/suspicious/noExplicitAny: a screen may name the properties that the navigator hands it.
type Screen = ComponentType<any>;

/**
 * The screens of some names that come with the start; the others stand in `laterScreens.ts`. Each is a function, so that a
 * start runs only the modules of the screens that it shows.
 */
export type ScreenTable<Name extends string> = { readonly [Early in Exclude<Name, LaterName>]: () => Screen };

export const screenOf = <Name extends string>(table: ScreenTable<Name>, name: Name): Screen =>
  (table as Partial<Record<Name, () => Screen>>)[name]?.() ?? laterScreen(name as LaterName);
