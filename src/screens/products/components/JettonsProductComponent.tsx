/*
 * Shows the owner's tokens as a collapsible group of cards, extra currencies first and then the
 * jettons that are not hidden. Both kinds go into one list of tagged items, and a single
 * renderItem picks the row by the tag. Hiding a jetton only sets a mark; the filter then drops it
 * from the list. For a Ledger the marks are separate, the limit is smaller and extra currencies
 * are left out.
 */
import { memo } from 'react';
import { t } from '@/i18n/t';
import { useExtraCurrencyHints } from '@/sync/jettons/hints';
import type { ExtraCurrencyHints, JettonFull } from '@/sync/jettons/hintsFull';
import { useDisplayableJettons } from '@/sync/jettons/useDisplayableJettons';
import type { Address } from '@/ton/address';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { SwipeIcon } from '@/ui/assets/SwipeIcon';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { groups } from '@/ui/logos/coins';
import { CollapsibleCards } from '@/ui/sections/CollapsibleCards';
import type { LimitConfig } from '@/ui/sections/limitConfig';
import { SectionFace } from '@/ui/sections/SectionFace';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useIsJettonHidden, useMarkJettonDisabled } from '../data/hiddenJettons';
import { useLedgerHiddenJettons } from '../data/ledgerHiddenJettons';
import { ExtraCurrencyProductItem } from './rows/ExtraCurrencyProductItem';
import { JettonProductItem } from './rows/JettonProductItem';

/**
 * The tag tells the two kinds apart, as their data have different shapes.
 */
type Item = { type: 'extra'; currency: ExtraCurrencyHints[number] } | { type: 'jetton'; hint: JettonFull };

/** A list made while drawing would be another one each time, and its rows would be too. */
const none: readonly never[] = [];

/**
 * The limits, the style and the icon are made once, outside the component, so that each drawing
 * passes on the same objects.
 */
const limit: LimitConfig = { maxItems: 10, fullList: { type: 'jettons' } };
const ledgerLimit: LimitConfig = { maxItems: 4, fullList: { type: 'jettons', isLedger: true } };
const itemStyle = { height: ASSET_ITEM_HEIGHT };
const hideIcon = <SwipeIcon name="hide" />;

export interface JettonsProps {
  owner: Address;
  /** It is the hardware wallet's account in use. */
  isLedger?: boolean;
}

/** The owner's tokens, save savings and those that the user has hidden. A device can't send extra currencies. */
export const JettonsProductComponent = memo(function JettonsProduct({ owner, isLedger }: JettonsProps) {
  const theme = useTheme();
  // Gets null instead of an owner for a Ledger. As long as there is no data, the shared empty list
  // stands in.
  const { data: currencies = none } = useExtraCurrencyHints(isLedger ? null : owner);
  const { jettonsList } = useDisplayableJettons(owner);
  const isHidden = useIsJettonHidden(isLedger);
  const markDisabled = useMarkJettonDisabled();
  const [, markOfLedger] = useLedgerHiddenJettons();

  // The order here is the order on the screen, and the limit counts both kinds together.
  const items: Item[] = [
    ...currencies.map((currency) => ({ type: 'extra', currency }) as const),
    ...jettonsList.filter(({ jetton }) => !isHidden(jetton.address)).map((hint) => ({ type: 'jetton', hint }) as const),
  ];
  // Has to stay below the hooks: React needs the same ones to run at every drawing, whether or not
  // there are items.
  if (items.length === 0) return null;

  // The mark must go where isHidden reads it for this kind of account, or the row would stay.
  const hide = ({ jetton }: JettonFull) =>
    isLedger ? markOfLedger(jetton.address, true) : markDisabled(jetton.address);
  // The prefixes "ex" and "jt" keep the keys of the two kinds from clashing within one list. Only
  // jettons get the action to hide them.
  const renderItem = (item: Item) =>
    item.type === 'extra' ? (
      <ExtraCurrencyProductItem
        key={`ex${item.currency.preview.id}`}
        card
        currency={item.currency}
        jettonViewType={AssetViewType.Default}
        itemStyle={itemStyle}
      />
    ) : (
      <JettonProductItem
        key={`jt${item.hint.jetton.address}`}
        card
        hint={item.hint}
        owner={owner}
        ledger={isLedger}
        jettonViewType={AssetViewType.Default}
        itemStyle={itemStyle}
        rightAction={hide}
        rightActionIcon={hideIcon}
        rightActionLabel="common.hideWithName"
      />
    );

  const title = t('jetton.productButtonTitle');
  return (
    <CollapsibleCards
      title={title}
      items={items}
      renderItem={renderItem}
      renderFace={() => <SectionFace theme={theme} picture={groups.tokens} title={title} />}
      theme={theme}
      limitConfig={isLedger ? ledgerLimit : limit}
    />
  );
});
