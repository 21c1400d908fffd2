import type { Control } from './control';
import type { World } from './world';

/** Fills a new world: people, tokens, names and a history. It runs before anybody can see the world. */
export async function seed(_world: World, _control: Control): Promise<void> {}
