import type { ResolvedUrl, TransferKind } from '@/core/links/resolvedUrl';
import { t } from '@/i18n/t';
import { getTimeSec } from '@/sync/blocks/chainClock';

/** Why a request for money can't be met, in words for the user. Null when it can. */
export function whyVoid({ expiresAt, comment, payload }: ResolvedUrl<TransferKind>): string | null {
  if (expiresAt && expiresAt < getTimeSec()) return t('products.transactionRequest.expired');
  // The comment would be shown and the payload sent.
  return comment && payload ? t('products.transactionRequest.invalidRequest') : null;
}
