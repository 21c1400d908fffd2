import { useNetwork } from '@/core/network';
import type { SelectedAsset } from '@/navigation/params/products';
import type { TransferAsset } from '@/navigation/params/transfer';
import { useAccountLite } from '@/sync/chain/accountLite';
import { useExtraCurrencyHints, useHintsFull } from '@/sync/jettons/hints';
import { type ExtraCurrencyHints, heldAmount } from '@/sync/jettons/hintsFull';
import { useVerifyJetton } from '@/sync/jettons/known';
import { type JettonViewModel, useJetton } from '@/sync/jettons/useJetton';
import type { Address } from '@/ton/address';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';

/** What is known of the asset that the user sends. `balance` is in its smallest units, once it has been read. */
export type SentAsset = { symbol: string; decimals: number; balance: bigint | undefined } & (
  | { type: 'ton' }
  | { type: 'jetton'; jetton: JettonViewModel; isSCAM: boolean }
  | { type: 'extraCurrency'; id: number; image?: string }
);

/** What the picker's choice means on TON. Null is the coin itself. */
export function toTransferAsset(asset: SelectedAsset | undefined): TransferAsset | null {
  if (asset?.type === 'jetton') return asset.wallet ? asset : null;
  return asset?.type === 'extraCurrency' || asset?.type === 'address' ? asset : null;
}

export function useExtraCurrency(id: number | undefined, owner: Address): ExtraCurrencyHints[number] | undefined {
  return useExtraCurrencyHints(owner).data?.find(({ preview }) => preview.id === id);
}

/** Null for a token whose record isn't there: nothing else may be sent in its place. */
export function useSentAsset(chosen: TransferAsset | null, owner: Address): SentAsset | null {
  const { isTestnet } = useNetwork();
  const coins = useAccountLite(owner)?.balance;
  const choice = chosen?.type === 'jetton' ? chosen : null;
  const jetton = useJetton({ owner, master: choice?.master, wallet: choice?.wallet });
  const { isSCAM } = useVerifyJetton({
    ticker: jetton?.symbol,
    name: jetton?.name,
    master: jetton?.master.toString({ testOnly: isTestnet }),
  });
  const extra = useExtraCurrency(chosen?.type === 'extraCurrency' ? chosen.id : undefined, owner);

  if (chosen?.type === 'jetton') {
    if (!jetton) return null;
    return {
      type: 'jetton',
      symbol: jetton.symbol,
      decimals: jetton.decimals,
      balance: jetton.balance,
      jetton,
      isSCAM,
    };
  }
  if (chosen?.type === 'extraCurrency') {
    return extra ? { ...extra.preview, type: 'extraCurrency', balance: heldAmount(extra.amount) } : null;
  }
  return { type: 'ton', symbol: NATIVE_DISPLAY_SYMBOL, decimals: 9, balance: coins };
}

/** Whether the owner's list of such assets has been read. What isn't in it then, the owner doesn't hold. */
export function useIsListed(chosen: TransferAsset | null, owner: Address): boolean {
  const jettons = useHintsFull(owner).data;
  const currencies = useExtraCurrencyHints(owner).data;
  return (chosen?.type === 'jetton' ? jettons : currencies) !== undefined;
}
