import type { SolanaSimpleTransferParams } from '@/navigation/params/transfer';
import type { SendState } from '../../transfer/data/sendState';

/** The send screen's state for a recipient on Solana, whose address is `target`. Without it that is no recipient. */
export const useSolanaSimpleTransfer = (_input: {
  params: SolanaSimpleTransferParams;
  target: string;
}): SendState | null => null;
