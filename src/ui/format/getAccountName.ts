import { t } from '@/i18n/t';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';

/** The holder's own name for an account, else one made of its kind and number. */
export function getAccountName(type: GeneralNuvelaAccount['type'], accountIndex: number, name?: string | null): string {
  if (name) return name;
  if (type === 'vesting') {
    return accountIndex === 1
      ? t('products.nuvela.accounts.vestingPrimaryName')
      : t('products.nuvela.accounts.vestingName', { accountIndex });
  }
  return accountIndex === 1
    ? t('products.nuvela.accounts.primaryName')
    : t('products.nuvela.accounts.paymentName', { accountIndex });
}
