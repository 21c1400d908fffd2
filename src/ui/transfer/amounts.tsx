import { useNetwork } from '@/core/network';
import { useVerifyJetton } from '@/sync/jettons/known';
import { useExtraCurrencyMap } from '@/sync/jettons/useExtraCurrencyMap';
import { usePrice } from '@/sync/prices/prices';
import type { Address } from '@/ton/address';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { coinsText, extraCurrencyText, type Fee, type TokenAmount, unitsText } from '../format/amountTexts';
import { formatCurrency } from '../format/currency';
import { fiatAmountText, fiatText, fiatValue } from '../format/fiat';
import { Row, ScamMark } from './rows';

/** An amount of a token, to stand inside a text. */
export function TokenText({ token: { amount, master, content } }: { token: TokenAmount }) {
  const { isTestnet } = useNetwork();
  const { symbol: ticker, name } = content ?? {};
  const { isSCAM } = useVerifyJetton({ ticker, name, master: master.toString({ testOnly: isTestnet }) });
  return (
    <>
      {unitsText(amount, content)}
      {isSCAM ? <ScamMark /> : null}
    </>
  );
}

/** What nanotons are worth. Empty until the price is known. */
export function useFiatText(amount: bigint): string {
  const [{ price }, currency] = usePrice();
  return fiatAmountText(amount, price, currency);
}

/** The same for a fee, which is small: with three decimals. Empty for one in tokens, too. */
export function useFeeFiatText(fee: Fee | null): string {
  const [{ price }, currency] = usePrice();
  if (typeof fee !== 'bigint') return '';
  const worth = fiatValue(fee, price, currency);
  return worth === null ? '' : formatCurrency(fiatText(worth, 3), currency, fee < 0);
}

export function CoinsRow({ label, amount }: { label: string; amount: bigint }) {
  return <Row label={label} value={coinsText(amount)} detail={useFiatText(amount)} />;
}

/** A line for each extra currency, also for one that the owner's list doesn't name. */
export function useExtraCurrencyLines(amounts: ExtraCurrency | undefined, owner: Address) {
  const { isTestnet } = useNetwork();
  const known = useExtraCurrencyMap(amounts, owner.toString({ testOnly: isTestnet }));
  return Object.entries(amounts ?? {}).map(([id, amount]) => {
    const preview = known?.[Number(id)]?.preview;
    return { id, image: preview?.image, text: extraCurrencyText(id, amount, preview) };
  });
}
