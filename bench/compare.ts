import { performance } from 'node:perf_hooks';

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!;

const readable = (ms: number) =>
  ms >= 1 ? `${ms.toFixed(2)} ms` : ms >= 0.001 ? `${(ms * 1e3).toFixed(2)} µs` : `${(ms * 1e6).toFixed(0)} ns`;

/**
 * Times several ways to do the same thing and prints the median of each. The ways take turns, so that a busy moment of
 * the machine hits all of them. What a way returns is kept, so that no engine skips the work.
 */
export async function compare(title: string, ways: Record<string, () => unknown>): Promise<void> {
  const names = Object.keys(ways);
  const times = new Map<string, number[]>(names.map((name) => [name, []]));
  const counts = new Map<string, number>();
  let kept: unknown;

  const time = async (name: string, count: number) => {
    const way = ways[name]!;
    const start = performance.now();
    for (let i = 0; i < count; i++) {
      kept = way();
      if (kept instanceof Promise) await kept;
    }
    return performance.now() - start;
  };

  // Also warms up: the count grows until a round takes 20 ms.
  for (const name of names) {
    let count = 1;
    while ((await time(name, count)) < 20) count *= 2;
    counts.set(name, count);
  }
  for (let round = 0; round < 15; round++) {
    for (const name of names) {
      const count = counts.get(name)!;
      times.get(name)!.push((await time(name, count)) / count);
    }
  }

  const first = median(times.get(names[0]!)!);
  console.log(`\n${title}`);
  for (const name of names) {
    const each = median(times.get(name)!);
    const against = name === names[0] ? '' : `  ${(each / first).toFixed(2)} × the time of ${names[0]}`;
    console.log(`  ${name.padEnd(16)} ${readable(each).padStart(10)}${against}`);
  }
}
