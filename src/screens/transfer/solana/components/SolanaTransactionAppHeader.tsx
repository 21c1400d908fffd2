import { t } from '@/i18n/t';
import type { SolanaRequestingApp } from '@/solana/order';
import { Requester } from '@/ui/transfer/Requester';

/** Who asks. Nothing for a link that says nothing of itself. */
export function SolanaTransactionAppHeader({ app: { label, ...app } }: { app: SolanaRequestingApp }) {
  if (!label && !app.image && !app.domain && !app.message) return null;
  return <Requester title={t('products.transactionRequest.title')} name={label} {...app} />;
}
