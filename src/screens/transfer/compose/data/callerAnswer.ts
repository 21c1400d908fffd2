import { settleOnce } from '@/core/calls/settleOnce';
import type { TransferCallback } from '@/navigation/params/transfer';

/**
 * The one answer to whoever opened the send screen. The user may come back from a confirmation and try again, so it is
 * "no" only once the screen has gone and no confirmation is still waiting for its transfer.
 */
export function callerAnswer(callback: TransferCallback | null | undefined) {
  const answer = settleOnce(callback);
  let waiting = 0;
  let hasLeft = false;
  const giveUp = () => {
    if (hasLeft && waiting === 0) answer(false, null);
  };
  return {
    /** The callback for one confirmation. None when nobody listens, so that it needn't wait for the outcome. */
    forConfirmation(): TransferCallback | undefined {
      if (!callback) return undefined;
      waiting++;
      return settleOnce<Parameters<TransferCallback>>((ok, result) => {
        waiting--;
        if (ok) answer(true, result);
        else giveUp();
      });
    },
    leave() {
      hasLeft = true;
      giveUp();
    },
  };
}
