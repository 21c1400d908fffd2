/*
 * Feeds the link resolver 200,000 damaged links and counts exceptions, then checks that its time
 * grows no faster than the length of a link. The same ratio for the URL parser alone shows how
 * much of that is the engine's. The checks from `shared/codes` follow one after another.
 */
import { damagedLinks } from '../src/testing/damagedLinks';
import { master, recipient } from '../src/testing/sampleLinks';
import '../scripts/browserSide';
import { median, row } from './shared/report';

const { resolveUrl } = await import('@/core/links/resolveUrl');

row('', 'measured', 'expected');

let exceptions = 0;
for (const link of damagedLinks(1, 200_000)) {
  try {
    resolveUrl(link, false);
  } catch {
    exceptions++;
  }
}
row('Exceptions in 200,000 damaged links', exceptions, 0);

const transfer = `ton://transfer/${recipient}?`;
const longLinks: Record<string, (length: number) => string> = {
  // `%26a` has four characters, hence a quarter as many repetitions.
  comment: (length) => `${transfer}text=${'%26a'.repeat(length / 4)}`,
  amount: (length) => `${transfer}jetton=${master}&amount=${'9'.repeat(length)}`,
  body: (length) => `${transfer}bin=${'te6c'.repeat(length / 4)}`,
  // Counting from 1e6 keeps every key at seven digits, so `k1000000=` and its `&` take ten
  // characters and all names differ.
  keys: (length) => transfer + Array.from({ length: length / 10 }, (_, key) => `k${1e6 + key}=`).join('&'),
};

/** On the processor's clock, and over as many bytes for each length: a busy machine interrupts long runs more often. */
function timeOf(link: string, read: (link: string) => unknown): number {
  // About 5 rounds for 1 MB and 50 for 100 KB.
  const rounds = Math.round(5_000_000 / link.length);
  const times = Array.from({ length: 5 }, () => {
    const start = process.cpuUsage();
    for (let round = 0; round < rounds; round++) read(link);
    const { user, system } = process.cpuUsage(start);
    return (user + system) / rounds;
  });
  return median(times);
}
for (const [part, linkOf] of Object.entries(longLinks)) {
  // Ten times the length should take ten times as long. A quadratic step would show as a ratio
  // near 100.
  const ratioOf = (read: (link: string) => unknown) =>
    (timeOf(linkOf(1_000_000), read) / timeOf(linkOf(100_000), read)).toFixed(1);
  const ofResolver = ratioOf((link) => resolveUrl(link, false));
  const ofParser = ratioOf((link) => [...new URL(link).searchParams]);
  row(`Time for a link of 1 MB over one of 100 KB, long in its ${part}`, ofResolver, 10);
  row("  The same for the engine's URL parser alone", ofParser);
}

const { codesReadBack, encodings, firstScripts } = await import('./shared/codes');
await codesReadBack();
await encodings();
await firstScripts();
