import { membersOf } from '@/tonconnect/checks';
import { ErrorCodes } from '@/tonconnect/protocol';

const MOST_OPEN = 5;
const MOST_REFUSALS = 3;
/** Who asks again sooner than this after a refusal is a loop. */
const HASTE_MS = 1000;

interface Asker {
  /** Whether the user may be asked now. */
  mayAsk(): boolean;
}

/**
 * A page may have several questions open, and ask again after a refusal. But a flood of them would bury the wallet under
 * screens, and from a loop the user would never get back to the close button.
 */
export function createQuestionLimit() {
  let open = 0;
  /** In a row, without a pause. */
  let refusals = 0;
  let refusedAt = Number.NEGATIVE_INFINITY;

  return <Context extends Asker, Args extends unknown[], Answer extends object>(
    ask: (context: Context, ...args: Args) => Promise<Answer>,
  ) =>
    async (context: Context, ...args: Args): Promise<Answer> => {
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
  const { error, payload, state } = membersOf(answer);
  const isError = (outcome: unknown) => membersOf(outcome).code === ErrorCodes.USER_REJECTS_ERROR;
  return isError(error) || isError(payload) || state === 'rejected';
}
