export type Pane = 'listings' | 'extensions' | 'connections';

/** From left to right. The first is selected at first. */
export const panesOf = (hasListings: boolean): Pane[] =>
  hasListings ? ['listings', 'extensions', 'connections'] : ['extensions', 'connections'];

/**
 * The selection once listings have appeared or vanished: it stays with the first pane, whichever that is now. One that the
 * user has pressed meanwhile stays, too.
 */
export function selectionAfter(selected: Pane, hasListings: boolean, isChosen: boolean): Pane {
  if (selected === 'connections' || (isChosen && hasListings)) return selected;
  return hasListings ? 'listings' : 'extensions';
}
