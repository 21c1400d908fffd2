import { expect, test } from 'vitest';
import { FAULTS, payUnderFaults } from '@/testing/paymentsUnderFaults';

// More of them, in other mixes: SEED=7 COUNT=3000 vitest run paymentsUnderFaults
const { SEED = '1', COUNT = '80' } = process.env;

const mixes = {
  'answers of an earlier block': {
    kinds: ['oldAnswers', 'late', 'afterExpiry', 'refusal', 'lostAnswer', 'end', 'failingReads'],
  },
  'wrong answers of any kind': { kinds: ['liar', 'late', 'afterExpiry', 'refusal', 'incoming', 'end'] },
  'servers that refuse, lose and delay what they deliver, some with a wrong clock': {
    kinds: [
      'lostAnswer',
      'postedTwice',
      'refusal',
      'serverError',
      'nothingDone',
      'late',
      'afterExpiry',
      'wrongServerClock',
    ],
  },
  'no word of the time': {
    kinds: [
      'clockSet',
      'wrongServerClock',
      'laggingNode',
      'stalledChain',
      'failingReads',
      'refusal',
      'late',
      'afterExpiry',
    ],
    hasStream: false,
  },
  'an end before the news': { kinds: ['end', 'locked', 'refusal', 'nothingDone', 'lostAnswer', 'late', 'afterExpiry'] },
  'everything at once': { kinds: FAULTS },
} as const;

// It takes seconds on an idle machine, and many times that on a busy one. Work that never ends is caught by the rig.
test.each(Object.entries(mixes))(
  'each payment is paid once and the user hears the truth: %s',
  { timeout: 3_600_000 },
  async (_, mix) => {
    const seed = Number(SEED);
    const { counts, wrong } = await payUnderFaults({ seed, count: Number(COUNT), faultRate: 0.3, ...mix });
    if (process.env.COUNT) console.log(JSON.stringify(counts));
    expect(wrong, `seed ${seed}`).toEqual([]);
    const met = ['sent', 'unknown', 'notSent: refused', 'news: sent', 'news: notSent'];
    expect(Object.keys(counts), `seed ${seed}`).toEqual(expect.arrayContaining(met));
  },
);
