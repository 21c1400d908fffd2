import type { TypedNavigation } from '@/navigation/typedNavigation';
import { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import { type Payout, restOnceAsked } from './payouts';

/** One message to a pool, or to the wallet's own jetton wallet. */
export interface StakingMessage {
  /** A friendly address that bounces. */
  target: string;
  /** Nanotons. */
  value: bigint;
  body: Cell;
  /** Of the tokens that the jetton wallet holds. */
  tokenMaster?: Address;
  /** Stands for the body on a hardware wallet, which can show it. Without one the device signs the body blindly. */
  comment?: string;
}

interface StakingOrder extends StakingMessage {
  isLedger: boolean;
  /** What a hardware wallet's summary shows as the message. */
  signText: string;
  /** For a form. May be called minutes later, when the form is gone. */
  onSent?: () => void;
  /** For a message by which a pool pays out what it holds ready. */
  payout?: Payout;
}

/** Opens the screen that signs for the account's kind. */
export function handOnOrder(
  navigation: TypedNavigation,
  { isLedger, target, value, body, tokenMaster, comment, signText, onSent, payout }: StakingOrder,
): void {
  // A second tap would open the order twice.
  if (!navigation.base.isFocused()) return;
  if (payout) restOnceAsked(payout, Address.parse(target));
  const message = { target, amount: value, amountAll: false, stateInit: null };
  const isDue = payout?.isDue;
  const callback = onSent && ((ok: boolean) => void (ok && onSent()));
  if (isLedger) {
    const payload = comment
      ? ({ type: 'comment', text: comment } as const)
      : ({ type: 'unsafe', message: body } as const);
    navigation.navigateLedgerSignTransfer({
      order: { type: 'ledger', ...message, payload, tokenMaster },
      text: signText,
      callback,
      isDue,
    });
  } else {
    const messages = [{ ...message, payload: body }];
    navigation.navigateTransfer({ order: { type: 'order', messages, tokenMaster }, callback, isDue });
  }
}
