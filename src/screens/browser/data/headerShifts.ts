/** A pane that is scrolled further than this has the header give way. */
export const COLLAPSE_OFFSET = 29;

/** How far the search box and the row of chips move up. */
export interface HeaderShifts {
  search: number;
  row: number;
}

const titleHeight = (topInset: number) => 44 + topInset;

export function collapsedShifts(topInset: number): HeaderShifts {
  const height = titleHeight(topInset) + (topInset <= 20 ? 8 : 0);
  return { search: height + COLLAPSE_OFFSET, row: height - 16 };
}

/** The shifts for a pane's offset. The row decides only near the top of a pane, and else stays where it was. */
export function headerShifts(offset: number, topInset: number, before: HeaderShifts): HeaderShifts {
  const y = Math.floor(offset);
  const collapsed = collapsedShifts(topInset);
  if (y < COLLAPSE_OFFSET) return { search: 0, row: 0 };
  if (y === COLLAPSE_OFFSET) return { search: 0, row: before.row };
  return { search: collapsed.search, row: y < titleHeight(topInset) + COLLAPSE_OFFSET ? collapsed.row : before.row };
}
