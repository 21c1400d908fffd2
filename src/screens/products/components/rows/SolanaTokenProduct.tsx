import { memo } from 'react';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import {
  SOLANA_USDC_MINT_DEVNET,
  SOLANA_USDC_MINT_MAINNET,
  usdyMintAddress,
  XAUT0MintAddress,
} from '@/sync/jettons/solanaTokens';
import { type PriceTuple, usePrice } from '@/sync/prices/prices';
import type { Theme } from '@/ui/theme/palettes';
import type { SolanaTokenBalance } from '../../../solana/data/useSolanaTokens';
import type { AssetViewType } from '../../data/assetViewType';
import { CoinItem } from './CoinItem';

interface SolanaTokenProductProps {
  theme: Theme;
  token: SolanaTokenBalance;
  /** The owner, in Base58. */
  address: string;
  /** In place of opening the token's screen. */
  onSelect?: () => void;
  viewType?: AssetViewType;
  isSelected?: boolean;
}

export const SolanaTokenProduct = memo(function SolanaToken(props: SolanaTokenProductProps) {
  const { theme, token, address, onSelect, viewType, isSelected } = props;
  const { navigateSolanaTokenWallet } = useTypedNavigation();
  const prices = usePrice();
  const symbol = token.symbol || '?';
  const { balance, decimals, nano } = amountOf(token);
  return (
    <CoinItem
      theme={theme}
      imageUrl={token.logoURI}
      blockchain="solana"
      name={token.name || '?'}
      symbol={symbol}
      description={t('savings.general', { symbol })}
      balance={balance}
      decimals={decimals}
      priceNano={nano}
      priceUSD={dollarsFor(token.address, prices)}
      withArrow={!!onSelect}
      onPress={onSelect ?? (() => navigateSolanaTokenWallet({ owner: address, mint: token.address }))}
      viewType={viewType}
      isSelected={isSelected}
    />
  );
});

/** `nano` has nine decimals. */
function amountOf({ amount, decimals = 6 }: SolanaTokenBalance) {
  const balance = BigInt(amount || 0);
  return { balance, decimals, nano: (balance * 10n ** 9n) / 10n ** BigInt(decimals) };
}

/** The price of one whole token; 0 for a token whose price the app doesn't know. */
function dollarsFor(mint: string, [, , , usdy, xaut0]: PriceTuple): number {
  if (mint === usdyMintAddress) return usdy.price.usd;
  if (mint === XAUT0MintAddress) return xaut0.price.usd;
  return mint === SOLANA_USDC_MINT_MAINNET || mint === SOLANA_USDC_MINT_DEVNET ? 1 : 0;
}
