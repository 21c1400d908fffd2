/*
 * Gathers nominator pools, the liquid pool and USDe into one collapsible section. The balances go
 * into a single `stakes` object, from which `sectionItems` decides the cards or banners and
 * `sectionTotal` the sum in TON. What is pending or on its way out is drawn apart from those
 * cards, in the subtitle section. Each source answers in its own time, so a missing value means
 * "not known yet" and is kept distinct from zero all the way through.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { sumOf } from '@/core/money/amounts';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { dollarsToTon } from '@/sync/jettons/specialJetton';
import { usePrice } from '@/sync/prices/prices';
import { useIsUSDeOffered } from '@/sync/prices/usde';
import { useLiquidStakingBalance, useLiquidStakingMember } from '@/sync/staking/liquidPool';
import { USDE_DECIMALS } from '@/sync/staking/rates';
import { useLiquidUSDeStakingBalance, useLiquidUSDeStakingMember } from '@/sync/staking/usdeStake';
import type { Address } from '@/ton/address';
import { groups } from '@/ui/logos/coins';
import { CollapsibleCards } from '@/ui/sections/CollapsibleCards';
import { SectionFace } from '@/ui/sections/SectionFace';
import { SectionTotal } from '@/ui/sections/SectionTotal';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Holding } from '../../components/Holding';
import { balanceOf, isPending, NO_STAKE } from '../../data/position';
import { useStakingActive } from '../../data/positions';
import { LiquidStakingPool } from '../../liquid/components/LiquidStakingPool';
import { StakingPendingComponent } from '../../nominator/components/StakingPendingComponent';
import { StakingPool } from '../../nominator/components/StakingPool';
import { LiquidUSDeStakingPool } from '../../usde/components/LiquidUSDeStakingPool';
import { type SectionItem, sectionItems, sectionTotal, withdrawalsOf } from '../data/section';
import { RequestedReza, UnstakedUSDe } from './LiquidWithdrawals';
import { StakingProductBanner } from './StakingProductBanner';
import { TextAction } from './TextAction';

interface StakingProductProps {
  /**
   * `memo` compares this by reference, so a parent that builds a new `Address` on each render
   * makes the section render again.
   */
  address: Address;
  isLedger?: boolean;
}

/** Home's section of all that an account has staked. */
export const StakingProductComponent = memo(function StakingProduct({ address, isLedger }: StakingProductProps) {
  const theme = useTheme();
  const { navigateStakingPools } = useTypedNavigation();
  const [ton] = usePrice();
  const { positions, isSure } = useStakingActive(address);
  const liquid = useLiquidStakingBalance(address);
  const usdeMember = useLiquidUSDeStakingMember(address);
  // Either part is absent when nothing is on its way: requests that are all zero count as none,
  // and so does a lock of `null`.
  const { requests, lock } = withdrawalsOf(useLiquidStakingMember(address), usdeMember);

  // Holds the banners back, so that an account whose shares are still being paid out isn't invited
  // as if it had never staked.
  const isLeaving = !!requests || !!lock;
  const usde = balanceOf(usdeMember);
  // `isSure` tells an empty list that can be relied on from one that can't. Without it, an account
  // could be shown banners before its stakes are known.
  const stakes = { positions, isSure, liquid, usde, isLeaving, offersUsde: useIsUSDeOffered() };
  const items = sectionItems(stakes);
  const total = sectionTotal(stakes);
  // `total` leaves USDe out, so its dollars are converted to TON at the current price before the
  // two can be added on the section's face.
  const dollars = dollarsToTon(useLiquidUSDeStakingBalance(address), USDE_DECIMALS, ton.price.usd);
  // Used only when there is no USDe balance; with one, the face shows the combined total instead.
  const inReza = total === NO_STAKE ? null : <Holding amount={total} precision={2} />;
  const waiting = positions?.filter(isPending);

  // An account can be in several nominator pools, so those cards are keyed by pool. The other
  // types occur once and can use their type as the key.
  const renderItem = (item: SectionItem) => {
    switch (item.type) {
      case 'active':
        return <StakingPool key={item.pool} pool={item.pool} balance={item.balance} isLedger={isLedger} />;
      case 'liquid':
        return <LiquidStakingPool key={item.type} member={address} isLedger={isLedger} />;
      case 'liquid-usde':
        return <LiquidUSDeStakingPool key={item.type} member={address} isLedger={isLedger} />;
      case 'banner':
        return <StakingProductBanner key={item.type} isLedger={isLedger} />;
      case 'usde-banner':
        return <StakingProductBanner key={item.type} type="usde" isLedger={isLedger} />;
    }
  };

  // The subtitle section is `null` rather than an empty view when nothing waits, so its padding
  // takes no room. The extra margin below it comes only with three or more items.
  return (
    <CollapsibleCards
      title={t('products.staking.earnings')}
      theme={theme}
      items={items}
      renderItem={renderItem}
      renderFace={() => (
        <SectionFace
          theme={theme}
          picture={groups.staking}
          title={t('products.staking.title')}
          end={usde ? <SectionTotal amount={sumOf([total, dollars])} /> : inReza}
        />
      )}
      action={<TextAction title={t('products.addNew')} onPress={() => navigateStakingPools(isLedger)} />}
      subtitleSection={
        waiting?.length || isLeaving ? (
          <View style={[styles.waiting, items.length > 2 && styles.aboveStack]}>
            {waiting?.map((member) => (
              <StakingPendingComponent key={member.pool} member={member} isLedger={isLedger} isOnHome />
            ))}
            {requests ? <RequestedReza requests={requests} isLedger={isLedger} /> : null}
            {lock ? <UnstakedUSDe lock={lock} isLedger={isLedger} /> : null}
          </View>
        ) : null
      }
    />
  );
});

const styles = StyleSheet.create({
  waiting: { gap: 16, paddingHorizontal: 16 },
  aboveStack: { marginBottom: 16 },
});
