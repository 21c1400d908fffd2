/** Of the part of the window that a few rows take. */
const parts = new Map([
  [1, 0.5],
  [2, 0.52],
  [3, 0.7],
]);

/** How high the sheet with all wallets is on an iPhone; undefined where it fills the screen. */
export function selectorHeight(rows: number, windowHeight: number): number | undefined {
  const part = parts.get(rows);
  return part && Math.floor(windowHeight * (windowHeight > 800 ? part : part + 0.1));
}
