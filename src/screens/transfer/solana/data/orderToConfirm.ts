import { errorText } from '@/core/log';
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import { shortenAddress } from '@/solana/address';
import type { SolanaOrder } from '@/solana/order';
import { solanaClients } from '@/sync/solana/solanaClients';
import { showAlert } from '@/ui/feedback/showAlert';
import { simulateSolanaTransferOrder } from './simulateSolanaTransferOrder';
import { says, solanaErrorText } from './solanaErrors';
import { solText } from './solText';

interface Payer {
  sender: string;
  network: Network;
  /** Of the asset that is sent. */
  balance: bigint;
  /** The recipient takes no less than the amount. */
  isExact: boolean;
}

/** What "Continue" hands on: the order, less the fee where the balance can't pay both. Null, with an alert, when it can't be sent. */
export async function orderToConfirm(order: SolanaOrder, payer: Payer): Promise<SolanaOrder | null> {
  const { sender, network, balance, isExact } = payer;
  if (order.amount > balance) return refuse(t('common.error'), t('transfer.error.notEnoughCoins'));
  try {
    const shortfall = await simulateSolanaTransferOrder({ order, sender, solanaClients: solanaClients(network) });
    if (shortfall?.lamportsNeeded) {
      const amount = order.token ? 0n : order.amount - shortfall.lamportsNeeded;
      return amount > 0n && !isExact
        ? { ...order, amount }
        : refuse(t('transfer.solana.error.title'), shortfall.message);
    }
    if (!shortfall?.rentNeeded) return order;
    const lack = { address: shortenAddress(order.target), amount: solText(shortfall.rentNeeded) };
    return refuse(
      t('transfer.solana.error.insufficientFundsForRentTitle'),
      t('transfer.solana.error.insufficientFundsForRent', lack),
    );
  } catch (error) {
    const isNew = says(errorText(error), 'AccountNotInitialized');
    return refuse(t('common.error'), isNew ? t('transfer.solana.error.accountNotInitialized') : solanaErrorText(error));
  }
}

function refuse(title: string, message: string): null {
  showAlert(title, message);
  return null;
}
