import { t } from '@/i18n/t';
import { chainNow } from '@/sync/blocks/chainClock';
import type { SigningState } from '@/sync/transfers/signingState';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { showAlert } from '@/ui/feedback/showAlert';
import { continuesAnyway } from '../../data/continuesAnyway';
import type { LoadedTransfer } from './loadedTransfer';
import { type Objection, objectionsTo } from './objections';
import { withTokensAtHand } from './tokensAtHand';

/** Tells the user one after the other, up to the first that isn't overruled. `balance` is the wallet's as it is shown. */
export async function raiseObjections(transfer: LoadedTransfer, balance: bigint): Promise<Objection | undefined> {
  const { state } = transfer;
  const now = Math.max(state.now, chainNow() / 1000);
  for (const objection of objectionsTo(transfer, { ...state, balance, now })) {
    if (!(await isOverruled(objection))) return objection;
  }
  return undefined;
}

function isOverruled(objection: Objection): Promise<boolean> | false {
  if (objection.type === 'stop') {
    showAlert(objection.title, objection.message);
    return false;
  }
  return objection.type === 'warning' ? confirmAlert(objection.title) : continuesAnyway(t(objection.title));
}

/**
 * Whether nothing stops a transfer in the state that is signed: time has passed since the questions, and an earlier transfer
 * may have spent the coins or tokens. Says so if it may not.
 */
export async function mayBeSigned(transfer: LoadedTransfer, state: SigningState, signal: AbortSignal) {
  const current = await withTokensAtHand(transfer, state.block, signal);
  const stop = objectionsTo(current, state).find((objection) => objection.type === 'stop');
  if (stop) showAlert(stop.title, stop.message);
  return !stop;
}
