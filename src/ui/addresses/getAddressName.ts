/*
 * Gives the translated name for a kind of address and the message shown after copying one, both
 * from a single table of keys.
 */
import { t } from '@/i18n/t';

const names = {
  wallet: 'common.walletAddress',
  pool: 'common.poolAddress',
  'direct-deposit': 'common.directDepositAddress',
} as const;

export type AddressNameType = keyof typeof names;

/** What kind of address it is. */
export const getAddressName = (type: AddressNameType = 'wallet'): string => t(names[type]);

/**
 * Each key needs a twin ending in `Copied`: `pool` leads to `common.poolAddressCopied`. A new kind
 * therefore needs two translations.
 */
export const addressCopiedText = (type: AddressNameType = 'wallet'): string => t(`${names[type]}Copied`);
