/**
 * Prints aligned rows of results and takes medians, the upper middle value for even counts.
 */
export const row = (name: string, measured: string | number, expected: string | number = '') =>
  console.log(`${name.padEnd(62)}${`${measured}`.padStart(14)}${`${expected}`.padStart(14)}`);

export const median = (values: readonly number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!;
