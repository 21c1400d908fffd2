import type { Network } from '@/core/network';
import { lastAddressForm } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { shortenAddress } from '@/solana/address';
import { instructionFields } from '@/solana/instructions/instructionFields';
import { queryClient } from '@/sync/cache/queryClient';
import { extraCurrencyHintsQuery } from '@/sync/jettons/hints';
import {
  amountsOf,
  FEW_TOKENS,
  type PendingTransaction,
  type SolanaTransferContent,
} from '@/sync/transfers/pendingRecords';
import type { Address } from '@/ton/address';
import { ellipsiseAddress } from '../addresses/ellipsiseAddress';
import { coinsText, extraCurrencyText, unitsText } from '../format/amountTexts';

const sol = { symbol: 'SOL', decimals: 9 };

/** Amount and recipient, for a notice that may come while another payment is on the screen. */
export function paymentText(
  record: Pick<PendingTransaction, 'amount' | 'address' | 'bounceable' | 'body'>,
  network: Network,
  owner: Address,
): string {
  const { address, bounceable, body } = record;
  const { tokens, coins } = amountsOf(record);
  const currencies = queryClient.getQueryData(extraCurrencyHintsQuery(owner, network).queryKey) ?? [];
  const amounts = tokens.slice(0, FEW_TOKENS).map((token) => unitsText(token.amount, token));
  if (tokens.length > FEW_TOKENS) amounts.push('...');
  for (const [id, value] of Object.entries(body?.extraCurrency ?? {})) {
    const unit = currencies.find(({ preview }) => preview.id === Number(id))?.preview;
    amounts.push(extraCurrencyText(id, value, unit));
  }
  if (coins || amounts.length === 0) amounts.push(coinsText(coins));
  // Cut in two by the end of a line, a number would read as another.
  if (!address) return `${t('tx.batch')}: ${amounts.map((text) => text.replaceAll(' ', '\u00a0')).join(' + ')}`;
  const form = { testOnly: network.isTestnet, bounceable: lastAddressForm(address, network) ?? bounceable };
  const recipient = ellipsiseAddress(address.toString(form), { start: 4, end: 4 });
  return t('transfer.outcome.payment', { amount: amounts.join(' + '), recipient });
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
