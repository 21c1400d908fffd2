import { t } from '@/i18n/t';

export type AddressNameType = 'pool' | 'wallet' | 'direct-deposit';

/** What kind of address it is, for the note that it was copied. */
export function getAddressName(type?: AddressNameType): string {
  if (type === 'pool') return t('common.poolAddress');
  if (type === 'direct-deposit') return t('common.directDepositAddress');
  return t('common.walletAddress');
}

export const addressCopiedText = (type?: AddressNameType): string =>
  `${getAddressName(type)} ${t('common.copied').toLowerCase()}`;
