import { membersOf } from '@/tonconnect/checks';
import { ErrorCodes } from '@/tonconnect/protocol';
import type { PageContext } from './pageContext';

const MOST_OPEN = 5;
const MOST_REFUSALS = 3;
/** Who asks again sooner than this after a refusal is a loop. */
const HASTE_MS = 1000;

type Asking = (context: PageContext, ...args: unknown[]) => Promise<object>;

/**
 * A page may have several questions open, and ask again after a refusal. But a flood of them would bury the wallet under
 * screens, and from a loop the user would never get back to the close button.
 */
export function createQuestionLimit(): (ask: Asking) => Asking {
  let open = 0;
  /** In a row, without a pause. */
  let refusals = 0;
  let refusedAt = Number.NEGATIVE_INFINITY;

  return (ask) =>
    async (context, ...args) => {
      const isHasty = performance.now() - refusedAt < HASTE_MS;
      const isWelcome = () => open <= MOST_OPEN && !(isHasty && refusals >= MOST_REFUSALS);
      open++;
      try {
        const answer = await ask({ ...context, mayAsk: () => context.mayAsk() && isWelcome() }, ...args);
        if (isRefusal(answer)) {
          refusals = isHasty ? refusals + 1 : 1;
          refusedAt = performance.now();
        }
        return answer;
      } finally {
        open--;
      }
    };
}

function isRefusal(answer: object): boolean {
  const { error, payload } = membersOf(answer);
  return [error, payload].some((outcome) => membersOf(outcome).code === ErrorCodes.USER_REJECTS_ERROR);
}
