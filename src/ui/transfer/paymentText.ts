import { abs } from '@/core/money/amounts';
import type { Network } from '@/core/network';
import { lastAddressForm } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { shortenAddress } from '@/solana/address';
import { instructionFields } from '@/solana/instructions/instructionFields';
import type { PendingTransaction, SolanaTransferContent } from '@/sync/transfers/pendingRecords';
import { ellipsiseAddress } from '../addresses/ellipsiseAddress';
import { coinsText, unitsText } from '../format/amountTexts';

const sol = { symbol: 'SOL', decimals: 9 };

/** Amount and recipient, for a notice that may come while another payment is on the screen. */
export function paymentText(
  { amount, address, bounceable, body }: Pick<PendingTransaction, 'amount' | 'address' | 'bounceable' | 'body'>,
  network: Network,
): string {
  const paid = body?.type === 'token' ? unitsText(body.amount, body.jetton) : coinsText(abs(amount));
  if (!address) return `${t('tx.batch')}: ${paid}`;
  const form = { testOnly: network.isTestnet, bounceable: lastAddressForm(address, network) ?? bounceable };
  const recipient = ellipsiseAddress(address.toString(form), { start: 4, end: 4 });
  return t('transfer.outcome.payment', { amount: paid, recipient });
}

/** Of what a web app has built, the SOL that it sends. Undefined when that is none: only the chain knows its tokens. */
export function solanaPaymentText(content: SolanaTransferContent): string | undefined {
  const textOf = (amount: bigint, unit: { symbol: string; decimals: number }, to: string) =>
    t('transfer.outcome.payment', { amount: unitsText(amount, unit), recipient: shortenAddress(to) });
  if (content.type === 'tx') return textOf(content.tx.amount, content.tx.token ?? sol, content.tx.target);
  const sums = content.instructions
    .map(instructionFields)
    .flatMap(({ isNative, validAmount, to }) => (isNative && validAmount && to ? textOf(validAmount, sol, to) : []));
  return sums.join('\n') || undefined;
}
