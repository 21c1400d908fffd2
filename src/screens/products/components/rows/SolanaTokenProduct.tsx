/*
 * Turns a Solana token balance into the props of a CoinItem, adding the price, the verified and
 * imitation marks and the tap action. Amounts are held back until the token's decimals are known,
 * while the name and picture show at once. When onSelect is given, it replaces the navigation and
 * also turns on the arrow.
 */
import { memo } from 'react';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { knownSolanaTokens } from '@/sync/jettons/solanaTokens';
import { usePrice } from '@/sync/prices/prices';
import { dollarsFor, withNineDecimals } from '@/sync/solana/dollarsFor';
import { isSolanaImitation, useTokenDecimals } from '@/sync/solana/tokenDisplay';
import type { SolanaTokenBalance } from '@/sync/solana/useSolanaTokens';
import type { AssetViewType } from '@/ui/assets/assetViewType';
import type { Theme } from '@/ui/theme/palettes';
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
  // With || an empty symbol becomes '?' as well, which ?? would let through.
  const symbol = token.symbol || '?';
  // Undefined until known. The raw amount means nothing without it: 1500000 is 1.5 at six decimals
  // but 0.0015 at nine. So balance and priceNano both stay undefined till then. The amount must be
  // a whole number in text, as BigInt throws on '1.5'.
  const decimals = useTokenDecimals(token.address);
  return (
    <CoinItem
      theme={theme}
      imageUrl={token.logoURI}
      blockchain="solana"
      name={token.name || '?'}
      symbol={symbol}
      isVerified={knownSolanaTokens.has(token.address)}
      isScam={isSolanaImitation(token.address, symbol, token.name)}
      description={t('savings.general', { symbol })}
      balance={decimals === undefined ? undefined : BigInt(token.amount)}
      decimals={decimals}
      priceNano={decimals === undefined ? undefined : withNineDecimals(token.amount, decimals)}
      priceUSD={dollarsFor(token.address, prices)}
      withArrow={!!onSelect}
      onPress={onSelect ?? (() => navigateSolanaTokenWallet({ owner: address, mint: token.address }))}
      viewType={viewType}
      isSelected={isSelected}
    />
  );
});
