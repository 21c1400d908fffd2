/*
 * Shows the special jetton of an address as a CoinItem and decides where a tap on it leads. Symbol
 * and decimals have fallbacks, so the row can be drawn before useSpecialJetton has an answer, and
 * the price is fixed at one dollar. The same jetton record feeds both the drawing and the tap.
 */
import { memo } from 'react';
import { Currency } from '@/core/money/assets';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useJettonContent } from '@/sync/jettons/masterContent';
import { useSpecialJetton } from '@/sync/jettons/specialJetton';
import { useIsGasless } from '@/sync/transfers/useIsGasless';
import type { Address } from '@/ton/address';
import type { Theme } from '@/ui/theme/palettes';
import { CoinItem } from './CoinItem';

/** A jetton that a row hands over. */
interface PickedJetton {
  /** The master. */
  address: Address;
  content: { icon: string | null; name: string };
}

interface SpecialJettonProductProps {
  theme: Theme;
  address: Address;
  testOnly: boolean;
  isLedger?: boolean;
  /** In place of opening a screen. */
  assetCallback?: (jetton: PickedJetton) => void;
}

/** The dollar jetton. It has its row even before there is any. */
export const SpecialJettonProduct = memo(function SpecialJetton(props: SpecialJettonProductProps) {
  const { theme, address, testOnly, isLedger, assetCallback } = props;
  const { navigateJettonWallet, navigateReceive } = useTypedNavigation();
  const bounceable = useOwnBounceable(isLedger);
  const jetton = useSpecialJetton(address);
  const masterContent = useJettonContent(jetton?.master);
  const isGassless = useIsGasless(address, jetton?.master);
  const symbol = jetton?.symbol ?? 'USDT';

  // Tries three ways in order: hand the jetton to the callback, open its wallet screen, or open
  // the receive screen. The callback needs a loaded jetton, because the master it passes on comes
  // from there.
  const open = () => {
    const content = { icon: masterContent?.originalImage ?? null, name: masterContent?.name ?? symbol };
    if (assetCallback && jetton) return assetCallback({ address: jetton.master, content });

    // Undefined as long as the jetton isn't loaded, and then the receive screen below opens
    // without an asset.
    const master = jetton?.master.toString({ testOnly });
    // A jetton can be known by its master yet have no wallet for this owner. There is no wallet
    // screen to open then, so the tap goes on to receiving this very jetton.
    if (master && jetton?.wallet) {
      const owner = address.toString({ bounceable, testOnly });
      return navigateJettonWallet({ owner, master, wallet: jetton.wallet.toString({ testOnly }), isLedger });
    }
    const addr = address.toString({ bounceable, testOnly });
    navigateReceive({ addr, asset: master ? { address: master, content } : undefined }, isLedger);
  };

  return (
    <CoinItem
      theme={theme}
      currency={Currency.UsdTon}
      blockchain="ton"
      name={symbol}
      symbol={symbol}
      description={t('savings.general', { symbol })}
      balance={jetton?.balance}
      decimals={jetton?.decimals ?? 6}
      priceNano={jetton?.nano}
      priceUSD={1}
      isGassless={isGassless}
      assetCallback={assetCallback}
      withArrow={!!assetCallback}
      onPress={open}
    />
  );
});
