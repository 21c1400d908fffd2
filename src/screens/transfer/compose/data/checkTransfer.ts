import { t } from '@/i18n/t';
import { Address } from '@/ton/address';
import { showAlert } from '@/ui/feedback/showAlert';
import { continuesAnyway } from '../../data/continuesAnyway';
import type { OrderDraft } from './buildOrder';

function refuse(title: string, message?: string): false {
  showAlert(title, message);
  return false;
}

/** Whether a draft that has an order may go on to the confirmation. Asks the user, or tells them why not. */
export async function checkTransfer({ sender, target, asset, validAmount }: OrderDraft): Promise<boolean> {
  if (validAmount === null) return refuse(t('transfer.error.invalidAmount'));
  if (Address.parse(target).equals(sender) && !(await continuesAnyway(t('transfer.error.sendingToYourself')))) {
    return false;
  }
  if (!asset?.balance || asset.balance < validAmount) {
    return refuse(t('common.error'), t('transfer.error.notEnoughCoins'));
  }
  if (validAmount > 0n) return true;
  if (asset.type === 'jetton') return refuse(t('transfer.error.zeroCoins'));
  return continuesAnyway(t('transfer.error.zeroCoinsAlert'));
}
