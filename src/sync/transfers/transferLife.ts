import type { PendingRecord } from './pendingRecords';

/**
 * Where a signed transfer stands, on any chain. All that the app does about it follows from this value, and `nextLife`
 * alone changes it:
 *
 *     sending → taken → landed → forgotten, once it is listed and the user has read what they have to
 *                  ↘ unknown → landed or failed ↗
 *                       ↘ givenUp ↗
 */
export interface Life<Word> {
  stage: /** Its sender waits, and no server has accepted it. */
    | 'sending'
    /** A server has. Its row stands from now on. */
    | 'taken'
    /** It takes long, or the app has begun anew. Nobody waits any more: the outcome is told wherever the user is. */
    | 'unknown'
    /** It is posted no more, and the user may pay again. It can still land. Only on TON. */
    | 'givenUp'
    | 'landed'
    /** It can't land any more. */
    | 'failed';
  /** The user may take it for cancelled: it was given up, or they have closed its screen. */
  isWrittenOff?: boolean;
  /** A page asks for it, and may ask for the same again as soon as it is sent. */
  isForPage?: boolean;
  /** What they have to read of it. */
  unread?: Word;
  /** It has landed, or nobody knows: its row stands until the history has the entry. */
  awaitsEntry?: boolean;
}

export type LifeEvent<Word> =
  | { type: 'taken' | 'overdue' | 'screenClosed' }
  /** The app has begun anew. */
  | { type: 'restarted' }
  /** No server took it, or its wallet has left the device: nobody hears of it any more. */
  | { type: 'dropped' }
  | { type: 'givenUp' | 'read'; word: Word }
  | { type: 'failed'; word: Word; awaitsEntry?: boolean }
  | {
      type: 'landed';
      word: Word;
      awaitsEntry?: boolean;
      /** Some of its messages didn't leave. */
      isIncomplete?: boolean;
    }
  /** The history has its entry, or will never get one. */
  | { type: 'listed' };

export function nextLife<Word>(life: Life<Word>, event: LifeEvent<Word>): Life<Word> {
  switch (event.type) {
    case 'taken':
      return life.stage === 'sending' ? { ...life, stage: 'taken' } : life;
    case 'overdue':
    case 'restarted':
      return isAwaited(life) ? { ...life, stage: 'unknown' } : life;
    case 'screenClosed':
      return isOpen(life) ? { ...life, isWrittenOff: true } : life;
    case 'givenUp':
      return isOpen(life) ? { stage: 'givenUp', isWrittenOff: true, unread: event.word } : life;
    case 'landed': {
      // Of a success, the screen that waits or the row that it has gone to says enough.
      const isSeen = isWatched(life) && !life.isForPage && !event.isIncomplete;
      return { ...life, stage: 'landed', unread: isSeen ? undefined : event.word, awaitsEntry: event.awaitsEntry };
    }
    case 'failed':
      // The failure of one that was given up is no news, and would be taken for its successor's.
      return {
        ...life,
        stage: 'failed',
        unread: life.stage === 'givenUp' ? life.unread : event.word,
        awaitsEntry: event.awaitsEntry,
      };
    case 'listed':
      // One of which no node could tell has run, too: "Timed out" would have the user pay again.
      return life.awaitsEntry ? { ...life, stage: 'landed', awaitsEntry: undefined } : life;
    case 'dropped':
      return { stage: 'failed' };
    case 'read':
      // By now there may be something newer to read.
      return life.unread === event.word ? { ...life, unread: undefined } : life;
  }
}

type Any = Life<unknown>;

/** Its sender gets the outcome as an answer. */
export const isAwaited = ({ stage }: Any): boolean => stage === 'sending' || stage === 'taken';

/** The user waits at its screen. A next payment waits too; once they don't, it is refused: it may be the same one. */
export const isWatched = (life: Any): boolean => isAwaited(life) && !life.isWrittenOff;

/** It is posted, and its wallet signs nothing else. */
export const isOpen = (life: Any): boolean => isAwaited(life) || life.stage === 'unknown';

/** The chain has decided. */
export const hasEnded = ({ stage }: Any): boolean => stage === 'landed' || stage === 'failed';

/** Nothing is left to do or to say. Its row may still stand. */
export const isSettled = (life: Any): boolean => hasEnded(life) && !life.unread;

/** Not even its row is left. */
export const isOver = (life: Any): boolean => isSettled(life) && !life.awaitsEntry;

/** The user has to read that it went through after all. */
export const isCorrection = ({ stage, isWrittenOff }: Any): boolean => stage === 'landed' && !!isWrittenOff;

/** What its row says. Null while it needs none. `isResumed` once the app, or its screens, have begun anew. */
export function rowOf(life: Any, isResumed = false): PendingRecord | null {
  const { stage, awaitsEntry } = life;
  if (stage === 'landed') return awaitsEntry ? { status: 'sent', isPast: isResumed } : null;
  if (isOpen(life)) return stage === 'sending' && isWatched(life) ? null : { status: 'pending' };
  const isUnread = !!life.unread;
  // What came to nothing has a row until the user has read that.
  if (isResumed && !isUnread && !awaitsEntry) return null;
  return {
    status: 'timed-out',
    isUnread,
    isUnclear: awaitsEntry,
    mayLand: stage === 'givenUp',
    isPast: isResumed && !isUnread,
  };
}
