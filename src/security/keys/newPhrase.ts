import { storage } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { startCounting } from '@/sync/blocks/chainClock';
import { newMnemonic } from '@/ton/keys/mnemonic';

/** Later somebody else may hold the phone. */
const KEPT_MS = 3_600_000;
/** Whether words were shown and no new wallet has been stored since. It outlives them, and says nothing of them. */
const SHOWN_KEY = 'newWordsShown';

interface NewPhrase {
  /** 24 words, joined by single blanks. */
  phrase: string;
  /** Milliseconds since they were last on the screen; null while they are. */
  sinceShown: (() => number) | null;
  wasShown: boolean;
}

/** The next new wallet's words, in memory alone: whoever has written them down and comes back has to find the same. */
let kept: NewPhrase | null = null;
let making: Promise<NewPhrase> | null = null;

/** The words of the next new wallet. They stay the same until they are forgotten. */
export async function newPhrase(): Promise<string> {
  if (kept?.sinceShown && kept.sinceShown() > KEPT_MS) kept = null;
  return (kept ?? (await make())).phrase;
}

function make(): Promise<NewPhrase> {
  making ??= newMnemonic(pbkdf2Sha512)
    .then((words) => {
      kept = { phrase: words.join(' '), sinceShown: startCounting(), wasShown: false };
      return kept;
    })
    .finally(() => {
      making = null;
    });
  return making;
}

/** Whether the next new wallet's words take the place of others that may be on paper: the user has to hear it first. */
export const replacesShownPhrase = (): boolean => storage.getBoolean(SHOWN_KEY) === true && !kept?.wasShown;

/** Call it when a page shows the words, and the answer when the page goes. */
export function showNewPhrase(phrase: string): () => void {
  storeIfRoom(storage, SHOWN_KEY, true);
  if (kept?.phrase === phrase) kept.wasShown = true;
  const note = (sinceShown: NewPhrase['sinceShown']) => {
    if (kept?.phrase === phrase) kept.sinceShown = sinceShown;
  };
  note(null);
  return () => note(startCounting());
}

/** Call it when a wallet of this phrase is stored, wherever it came from. The answer keeps the words again. */
export function forgetIfNew(phrase: string): () => void {
  const before = kept;
  if (before?.phrase !== phrase) return () => {};
  kept = null;
  storage.delete(SHOWN_KEY);
  return () => {
    kept = before;
    storeIfRoom(storage, SHOWN_KEY, true);
  };
}

/**
 * Call it when the device is emptied, or with how long nobody has been there to see them: its next user must not get words
 * that the last one has read. Answers whether that was too long.
 */
export function forgetNewPhrase(sinceSeen = Number.POSITIVE_INFINITY): boolean {
  const isOver = sinceSeen > KEPT_MS;
  if (isOver) kept = null;
  return isOver;
}
