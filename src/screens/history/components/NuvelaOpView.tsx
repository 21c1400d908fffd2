import type { ContractInfo } from '@/sync/parties/contractInfo';

/** What a message asks of an account at the card service. Amounts are whole coins, as decimal text. */
export type NuvelaOp =
  | { type: 'topUp'; amount: string }
  | { type: 'jettonTopUp' }
  | { type: 'limitsChange'; onetime?: string; daily?: string; monthly?: string };

export const NuvelaOpView = (_props: { op: NuvelaOp; targetKind?: ContractInfo['kind'] }) => null;
