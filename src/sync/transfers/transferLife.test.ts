/*
 * Checks the life of a transfer with two tables. The first applies one event to a life and
 * compares the whole result of `nextLife`; the second sums up in a sentence what the predicates
 * and `rowOf` conclude from a life. Words are plain strings here, as `nextLife` only passes them
 * on or compares them. The cases can share their constants because `nextLife` changes no life in
 * place.
 */
import { expect, test } from 'vitest';
import { isCorrection, isOpen, isOver, isWatched, type Life, type LifeEvent, nextLife, rowOf } from './transferLife';

type Event = LifeEvent<string>;

const sending: Life<string> = { stage: 'sending' };
const taken: Life<string> = { stage: 'taken' };
/**
 * What `taken` becomes when the user closes its screen: still awaited, but no longer watched.
 */
const closed: Life<string> = { stage: 'taken', isWrittenOff: true };
const unknown: Life<string> = { stage: 'unknown' };
/**
 * Giving up sets `isWrittenOff` by itself, since the user may now pay again.
 */
const givenUp: Life<string> = { stage: 'givenUp', isWrittenOff: true, unread: 'refused' };
const givenUpRead: Life<string> = { stage: 'givenUp', isWrittenOff: true };
const listed: Life<string> = { stage: 'landed' };
const landed: Life<string> = { ...listed, awaitsEntry: true };
/**
 * Reached both from `closed` and from `givenUp`: the user may believe that it was cancelled, so a
 * success has to be told.
 */
const landedAfterAll: Life<string> = { ...landed, isWrittenOff: true, unread: 'sent' };
const failed: Life<string> = { stage: 'failed', unread: 'expired' };
/**
 * Unlike `failed`, it awaits an entry: it may have run, and the history can still show that.
 */
const unclear: Life<string> = { stage: 'failed', unread: 'unclear', awaitsEntry: true };
const unclearRead: Life<string> = { stage: 'failed', awaitsEntry: true };

const refuse: Event = { type: 'givenUp', word: 'refused' };
/**
 * Whether the word stays unread depends on the life it meets: `taken` drops it because the user is
 * watching, `unknown` keeps 'sent'.
 */
const land: Event = { type: 'landed', word: 'sent', awaitsEntry: true };
const fail: Event = { type: 'failed', word: 'expired' };
const read = (word: string): Event => ({ type: 'read', word });

// `toEqual` takes a field that is undefined for a missing one, so `landed` needs no `unread:
// undefined`. Where an event must have no effect, the expected life is the one that went in, as
// for a late 'taken' on `unknown`.
test.each<[string, Life<string>, Event, Life<string>]>([
  ['a server takes it', sending, { type: 'taken' }, taken],
  ['one takes it late', unknown, { type: 'taken' }, unknown],
  ['it takes long', sending, { type: 'overdue' }, unknown],
  ['it takes long after a refusal', givenUp, { type: 'overdue' }, givenUp],
  ['the app begins anew', closed, { type: 'restarted' }, { ...unknown, isWrittenOff: true }],
  ['it does, and the user has yet to read what came of it', landedAfterAll, { type: 'restarted' }, landedAfterAll],
  ['the user closes its screen', taken, { type: 'screenClosed' }, closed],
  ['they do so once it has landed', landed, { type: 'screenClosed' }, landed],

  ['it lands while the user waits', taken, land, landed],
  ['so it does in part', taken, { ...land, isIncomplete: true }, { ...landed, unread: 'sent' }],
  ['it lands for a page', { ...taken, isForPage: true }, land, { ...landed, isForPage: true, unread: 'sent' }],
  ['it lands while nobody waits', unknown, land, { ...landed, unread: 'sent' }],
  ['it lands behind a closed screen', closed, land, landedAfterAll],
  ['it fails', taken, fail, failed],
  ['it fails while nobody waits', unknown, fail, failed],

  ['it is refused', sending, refuse, givenUp],
  ['a server that has refused it is heard again', givenUpRead, refuse, givenUpRead],
  ['one that was given up lands', givenUp, land, landedAfterAll],
  ['it lands when the user has read of the refusal', givenUpRead, land, landedAfterAll],
  ['one that was given up can land no more', givenUp, fail, { ...givenUp, stage: 'failed' }],
  ['it can, and the user has read of it', givenUpRead, fail, { ...givenUpRead, stage: 'failed' }],
  ['no server takes it', closed, { type: 'dropped' }, { stage: 'failed' }],

  ['no node can tell', unknown, { type: 'failed', word: 'unclear', awaitsEntry: true }, unclear],

  ['the history has its entry', landed, { type: 'listed' }, listed],
  [
    'it has, before the user has read that it went through',
    landedAfterAll,
    { type: 'listed' },
    { ...landedAfterAll, awaitsEntry: undefined },
  ],
  [
    'it has that of one of which no node could tell',
    unclear,
    { type: 'listed' },
    { stage: 'landed', unread: 'unclear' },
  ],
  ['the user reads it', failed, read('expired'), { stage: 'failed' }],
  ['they read what is no longer true', landedAfterAll, read('refused'), landedAfterAll],
])('%s', (_, life, event, next) => expect(nextLife(life, event)).toEqual(next));

// The sentence is compared as a whole, so a consequence too many fails as well as one that is
// missing. For `givenUpRead`, `isOpen` is false, the row is 'timed-out' with nothing unread, and
// `rowOf` gives null once resumed: 'row: timed-out, none after a restart'.
test.each<[string, Life<string>, string]>([
  ['sending', sending, 'the next payment waits'],
  ['sending, with its screen closed', { ...closed, stage: 'sending' }, 'the next payment is refused, row: pending'],
  ['taken', taken, 'the next payment waits, row: pending'],
  ['taken, with its screen closed', closed, 'the next payment is refused, row: pending'],
  ['unknown', unknown, 'the next payment is refused, row: pending'],
  ['given up', givenUp, 'row: timed-out until that is read'],
  ['given up, and read', givenUpRead, 'row: timed-out, none after a restart'],
  ['landed', landed, 'row: sent, in the history alone after a restart'],
  ['landed after all', landedAfterAll, 'row: sent, in the history alone after a restart, corrects an earlier word'],
  ['landed, and in the history', listed, 'forgotten'],
  ['failed', failed, 'row: timed-out until that is read'],
  ['failed, and read', { stage: 'failed' }, 'row: timed-out, none after a restart, forgotten'],
  ['unclear', unclear, 'row: timed-out until that is read'],
  ['unclear, and read', unclearRead, 'row: timed-out, in the history alone after a restart'],
])('what follows from "%s"', (_, life, consequences) => {
  const row = rowOf(life);
  // The same life after a restart: a row may be gone by then, or be past and show in the history
  // alone.
  const resumed = rowOf(life, true);
  // The order here is that of the parts in the expected sentences. What doesn't apply yields
  // false, null or undefined.
  const all = [
    isOpen(life) && `the next payment ${isWatched(life) ? 'waits' : 'is refused'}`,
    row && `row: ${row.status}${row.isUnread ? ' until that is read' : ''}`,
    row && !resumed && 'none after a restart',
    resumed?.isPast && 'in the history alone after a restart',
    isCorrection(life) && 'corrects an earlier word',
    isOver(life) && 'forgotten',
  ];
  // Only the texts are left after the filter, so a life without any consequence would give an
  // empty sentence.
  expect(all.filter(Boolean).join(', ')).toBe(consequences);
});
