import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { addressKey } from '@/sync/cache/addressKey';
import { isPaidAtom } from '@/sync/exchange/marks';
import { fetchOrders } from './orders';
import { getOrderState } from './vocabulary';

/** What the exchange has been paid and still owes a wallet, which would arrive after it is deleted. */
export const findOrders: DeletionCheck = async ({ address, publicKey }, network) => {
  const solanaAddress = isLastOfKey(publicKey) ? solanaAddressFromPublicKey(publicKey) : undefined;
  const owner = { ...network, wallet: addressKey(address, network), solanaAddress };
  const orders = await fetchOrders(owner, {}, { needsAll: true });
  const isOwed = orders.some((order) => {
    const { isInitial, isSuccess, isFailure } = getOrderState(order.status);
    if (isInitial) return rootStore().get(isPaidAtom(order, network));
    // Of one on hold the exchange wants to know more before it pays out.
    return (!isSuccess && !isFailure) || order.status === 'hold';
  });
  return isOwed ? { title: t('deleteAccount.error.hasFunds'), message: t('order.info.title.pending') } : null;
};
