import { clientPersister } from '@/core/stores/clientPersister';
import { queryClient } from './queryClient';

let wereDropped = false;

/** Forgets every answer, on the device too, and reads again those in use. One of another shape may be what can't be drawn. */
export function dropAnswers(): void {
  wereDropped = true;
  clientPersister.removeClient();
  queryClient.resetQueries();
}

/** Does so for the first failure of a process, and says whether this is the one. After that the answers aren't to blame. */
export function dropAnswersOnce(): boolean {
  if (wereDropped) return false;
  dropAnswers();
  return true;
}
