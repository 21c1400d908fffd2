/*
 * Shows the SOL balance of one address as a CoinItem, priced in dollars, with a tap that opens the
 * wallet or calls onSelect instead.
 */
import { memo } from 'react';
import { Currency } from '@/core/money/assets';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { usePrice } from '@/sync/prices/prices';
import { useSolanaAccount } from '@/sync/solana/useSolanaAccount';
import type { Theme } from '@/ui/theme/palettes';
import { CoinItem } from './CoinItem';

interface SolanaWalletProductProps {
  theme: Theme;
  /** In Base58. */
  address: string;
  /** In place of opening the wallet's screen. */
  onSelect?: () => void;
}

export const SolanaWalletProduct = memo(function SolanaWallet(props: SolanaWalletProductProps) {
  const { theme, address, onSelect } = props;
  const { navigateSolanaWallet } = useTypedNavigation();
  // usePrice returns a tuple, and the third place holds Solana's price; the order matters here,
  // not the name.
  const [, , solana] = usePrice();
  // Undefined while there is no account to read. It counts billionths of a SOL, so 2500000000 is
  // 2.5 SOL, and the same number can serve as priceNano without rescaling.
  const balance = useSolanaAccount(address)?.balance;
  return (
    <CoinItem
      theme={theme}
      currency={Currency.Sol}
      name="Solana"
      symbol="SOL"
      description={t('savings.general', { symbol: 'SOL' })}
      balance={balance}
      decimals={9}
      priceNano={balance}
      priceUSD={solana.price.usd}
      withArrow={!!onSelect}
      onPress={onSelect ?? (() => navigateSolanaWallet({ owner: address }))}
    />
  );
});
