import type { OperationText } from '@/sync/transfers/resolveOperation';

/** What a message asks of an account at the card service. Amounts are its raw values over 10^9, as decimal text. */
export type NuvelaOp =
  | { type: 'topUp'; amount: string }
  | { type: 'jettonTopUp' }
  | { type: 'limitsChange'; onetime: string | null; daily: string | null; monthly: string | null };

const limit = (text: string | undefined) => (text && text !== '0' ? text : null);

export function nuvelaOpOf(op: OperationText | undefined): NuvelaOp | null {
  const { amount, onetime, daily, monthly } = op?.options ?? {};
  switch (op?.res) {
    case 'known.nuvela.accountTopUp':
      return amount ? { type: 'topUp', amount } : null;
    case 'known.nuvela.accountJettonTopUp':
      return { type: 'jettonTopUp' };
    case 'known.nuvela.accountLimitsChange':
      return { type: 'limitsChange', onetime: limit(onetime), daily: limit(daily), monthly: limit(monthly) };
    default:
      return null;
  }
}
