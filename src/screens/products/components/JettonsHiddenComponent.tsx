/*
 * Shows a section with the owner's hidden tokens, or nothing when there are none. Each row has an
 * action that takes the hidden mark away, after which the token no longer passes the filter and
 * leaves the section. The marks for a Ledger are kept apart from those of other wallets, so
 * isLedger has to steer both the reading and the writing.
 */
import { memo } from 'react';
import { t } from '@/i18n/t';
import { useHintsFull } from '@/sync/jettons/hints';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import { parseAddress } from '@/ton/address';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { SwipeIcon } from '@/ui/assets/SwipeIcon';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { HiddenSection } from '@/ui/sections/HiddenSection';
import type { LimitConfig } from '@/ui/sections/limitConfig';
import { useIsJettonHidden, useMarkJettonActive } from '../data/hiddenJettons';
import { useLedgerHiddenJettons } from '../data/ledgerHiddenJettons';
import type { JettonsProps } from './JettonsProductComponent';
import { JettonProductItem } from './rows/JettonProductItem';

/**
 * Made once, so that rows get the same objects at each drawing.
 */
const itemStyle = { height: ASSET_ITEM_HEIGHT };
const showIcon = <SwipeIcon name="show" />;

/** The tokens that the user has hidden, and the way to show them again. */
export const JettonsHiddenComponent = memo(function JettonsHidden({ owner, isLedger }: JettonsProps) {
  const { data } = useHintsFull(owner);
  const isHidden = useIsJettonHidden(isLedger);
  const items = data?.hints.filter(({ jetton }) => isHidden(jetton.address)) ?? [];
  return items.length > 0 ? <Section owner={owner} isLedger={isLedger} items={items} /> : null;
});

/**
 * A component of its own, so that its hooks run only when something is hidden.
 */
function Section({ owner, isLedger, items }: JettonsProps & { items: JettonFull[] }) {
  const markActive = useMarkJettonActive();
  const [, markOfLedger] = useLedgerHiddenJettons();

  const show = ({ jetton }: JettonFull) => {
    if (isLedger) return markOfLedger(jetton.address, false);
    // This mark takes a parsed address, while the Ledger's takes the text. An address that can't
    // be parsed changes nothing.
    const master = parseAddress(jetton.address);
    if (master) markActive(master);
  };
  const limit: LimitConfig = { maxItems: 4, fullList: { type: 'jettons', isLedger } };
  // Index of the last row within the limit: with 7 items it is min(7, 4) - 1 = 3, with 2 items it
  // is 1.
  const last = Math.min(items.length, limit.maxItems) - 1;
  return (
    <HiddenSection
      title={t('jetton.hidden')}
      items={items}
      renderItem={(hint, index) => (
        <JettonProductItem
          key={`hidden-jt${hint.jetton.address}`}
          card
          first={index === 0}
          last={index === last}
          single={items.length === 1}
          hint={hint}
          owner={owner}
          ledger={isLedger}
          jettonViewType={AssetViewType.Default}
          itemStyle={itemStyle}
          rightAction={show}
          rightActionIcon={showIcon}
          rightActionLabel="common.showWithName"
        />
      )}
      limitConfig={limit}
    />
  );
}
