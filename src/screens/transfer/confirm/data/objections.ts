/*
 * Collects the reasons against sending a loaded transfer by testing its messages against the time
 * and balance in the signing state. objectionsTo runs the checks and puts them in order; lackOf
 * adds at most one stop, for missing coins or tokens. raiseObjections puts the result to the user
 * one by one, while mayBeSigned looks only for a stop, so a check that must hold at signing has to
 * yield one.
 */
import { type TextKey, t } from '@/i18n/t';
import type { SigningState } from '@/sync/transfers/signingState';
import { numberText, unitsText } from '@/ui/format/amountTexts';
import { transferTimeout } from '../../data/buildTransfer';
import { estimateFees } from '../../data/estimateFees';
import type { LoadedTransfer } from './loadedTransfer';
import { gainsOf, hasExtraCurrency, totalsOf } from './summary';

/** What speaks against a transfer. The user may overrule a doubt or a warning, never a stop. */
export type Objection = Stop | { type: 'doubt' | 'warning'; title: TextKey };

/**
 * Unlike the title of a doubt or warning, these texts are already translated, since they can carry
 * amounts.
 */
interface Stop {
  type: 'stop';
  title: string;
  message?: string;
}

/**
 * Both times are in seconds. A missing or zero limit never expires, and the limit itself is
 * already too late: 100 at 100 is expired.
 */
export const isExpired = (validUntil: number | undefined, now: number): boolean => !!validUntil && validUntil <= now;

/** All of them, in the order in which the user hears them, for the wallet as it is in `state`. */
export function objectionsTo(transfer: LoadedTransfer, state: SigningState): Objection[] {
  const { messages, order, account, network } = transfer;
  const first = messages[0]!;
  // With amountAll the balance goes out whatever amount says, so a zero there proves nothing.
  const carriesNothing = !first.amountAll && totalsOf(messages).amount === 0n && !messages.some(hasExtraCurrency);
  const hasNoHistory = !first.addr.active && !first.stateInit && first.addr.balance === 0n;

  const expired = isExpired(order.validUntil, state.now) && stop(t('products.transactionRequest.expired'));
  const lacking = lackOf(transfer, state);
  const empty = carriesNothing && doubt('transfer.error.zeroCoinsAlert');
  const shares = gainsOf(transfer, state.balance);
  // There is one share per message in the same order, so index pairs them. The message's own
  // address is checked beside those who gain: for tokens it is a jetton wallet, not the recipient.
  const barred = shares.flatMap(({ gains }, index) => {
    const parties = [messages[index]!.addr, ...gains.map(({ target }) => target)];
    return [
      !network.isTestnet &&
        parties.some(({ isTestOnly }) => isTestOnly) &&
        warning('transfer.error.addressIsForTestnet'),
      parties.some(({ address }) => transfer.isRestricted?.(address)) && warning('transfer.error.addressCantReceive'),
    ];
  });
  // Asking ends at a stop, so whatever is listed after one goes unheard.
  const objections =
    messages.length === 1
      ? [
          expired,
          shares[0]!.gains[0]!.target.address.equals(account.address) && doubt('transfer.error.sendingToYourself'),
          lacking,
          empty,
          first.token?.amount === 0n && stop(t('transfer.error.zeroCoins')),
          ...barred,
          account.isLedger && hasNoHistory && warning('transfer.error.addressIsNotActive'),
        ]
      : [expired, ...barred, lacking, empty];
  return objections.filter((objection) => !!objection);
}

const stop = (title: string, message?: string): Stop => ({ type: 'stop', title, message });
const doubt = (title: TextKey): Objection => ({ type: 'doubt', title });
const warning = (title: TextKey): Objection => ({ type: 'warning', title });

/** Whoever adds just what an alert names as lacking must not meet it again. */
function upToHundredth(value: bigint, decimals: number): bigint {
  // With 9 decimals a step is 10_000_000, so a lack of 12_345_678 becomes 20_000_000, shown as
  // 0.02. Below three decimals the step is 1 and nothing is rounded.
  const step = 10n ** BigInt(Math.max(decimals - 2, 0));
  return ((value + step - 1n) / step) * step;
}

const notEnoughTokens = () => stop(t('transfer.notEnoughJettonsTitle'), t('transfer.notEnoughJettonsMessage'));

function lackOf(transfer: LoadedTransfer, state: SigningState): Stop | null {
  const { messages, fees, build, config, order } = transfer;
  const { amount, tokens } = totalsOf(messages);
  const { token, amountAll } = messages[0]!;

  if (fees.type === 'gasless' && token?.transfer) {
    // The fee is paid in the token itself, so the balance must cover both: 100 and a fee of 3
    // against 101 leave 2 missing. Coins aren't checked on this path.
    const needed = [token.amount + fees.value, token.transfer.amount].find((need) => need > token.balance);
    if (needed === undefined) return null;
    const text = (value: bigint) => unitsText(upToHundredth(value, token.content?.decimals ?? 0), token.content);
    return stop(
      t('transfer.error.notEnoughJettons', { symbol: token.content?.symbol ?? t('jetton.token') }),
      t('transfer.error.gaslessNotEnoughCoins', { fee: text(fees.value), missing: text(needed - token.balance) }),
    );
  }

  // Storage is charged by the second, and the transfer may run as late as its timeout.
  const fee = estimateFees(config, build(state), state, transferTimeout(state.now, order.validUntil));
  const lack = lackOfCoins({ amount, amountAll }, fee, state.balance);
  return lack ?? (tokens.some((sum) => sum.amount > sum.balance) ? notEnoughTokens() : null);
}

/** The balance has to cover amount and fee together: else the chain skips the payment. All in nanotons. */
export function lackOfCoins(
  { amount, amountAll }: { amount: bigint; amountAll: boolean },
  fee: bigint,
  balance: bigint,
): Stop | null {
  // An order for the whole balance takes the fee out of it, so only the fee has to fit.
  const needed = amountAll ? fee : amount + fee;
  if (needed <= balance) return null;
  const diff = numberText(upToHundredth(needed - balance, 9));
  return stop(t('transfer.error.notEnoughGasTitle'), t('transfer.error.notEnoughGasMessage', { diff }));
}
