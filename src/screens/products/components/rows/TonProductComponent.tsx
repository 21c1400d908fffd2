/*
 * Shows the TON balance of one address as a CoinItem, with a tap that opens the wallet screen
 * unless onSelect takes its place.
 */
import { memo } from 'react';
import { Currency } from '@/core/money/assets';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useAccountLite } from '@/sync/chain/accountLite';
import type { Address } from '@/ton/address';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import type { Theme } from '@/ui/theme/palettes';
import { CoinItem } from './CoinItem';

interface TonProductProps {
  theme: Theme;
  address: Address;
  testOnly: boolean;
  isLedger?: boolean;
  /** In place of opening the wallet's screen. */
  onSelect?: () => void;
}

export const TonProductComponent = memo(function TonProduct(props: TonProductProps) {
  const { theme, address, testOnly, isLedger, onSelect } = props;
  const { navigateTonWallet } = useTypedNavigation();
  // Only the first part of the pair is needed, the current setting. It shapes the owner's address
  // text that the wallet screen receives; the balance is looked up by the Address itself.
  const [bounceable] = useBounceableWalletFormat();
  // Undefined while the account isn't there. The raw number serves both as the balance and as
  // priceNano, since TON is counted in billionths already: 1500000000 is 1.5 TON.
  const balance = useAccountLite(address)?.balance;
  return (
    <CoinItem
      theme={theme}
      currency={Currency.Ton}
      name={NATIVE_DISPLAY_SYMBOL}
      symbol={NATIVE_DISPLAY_SYMBOL}
      description={t('savings.general', { symbol: NATIVE_DISPLAY_SYMBOL })}
      balance={balance}
      priceNano={balance}
      withArrow={!!onSelect}
      onPress={onSelect ?? (() => navigateTonWallet({ owner: address.toString({ bounceable, testOnly }) }, isLedger))}
    />
  );
});
