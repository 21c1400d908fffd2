import { memo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { useHintsFull } from '@/sync/jettons/hints';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import { parseAddress } from '@/ton/address';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useLedgerHiddenJettons } from '../../ledger/data/hiddenJettons';
import { AssetViewType } from '../data/assetViewType';
import { useIsJettonHidden, useMarkJettonActive } from '../data/hiddenJettons';
import type { LimitConfig } from '../data/limitConfig';
import { AnimatedChildrenCollapsible } from './AnimatedChildrenCollapsible';
import type { JettonsProps } from './JettonsProductComponent';
import { JettonProductItem } from './rows/JettonProductItem';
import { SwipeIcon } from './rows/SwipeIcon';

const itemStyle = { height: ASSET_ITEM_HEIGHT };
const showIcon = <SwipeIcon name="show" />;

/** The tokens that the user has hidden, and the way to show them again. */
export const JettonsHiddenComponent = memo(function JettonsHidden({ owner, isLedger }: JettonsProps) {
  const { data } = useHintsFull(owner);
  const isHidden = useIsJettonHidden(isLedger);
  const items = data?.hints.filter(({ jetton }) => isHidden(jetton.address)) ?? [];
  return items.length > 0 ? <Section owner={owner} isLedger={isLedger} items={items} /> : null;
});

/** Folded each time that it appears. */
function Section({ owner, isLedger, items }: JettonsProps & { items: JettonFull[] }) {
  const theme = useTheme();
  const markActive = useMarkJettonActive();
  const [, markOfLedger] = useLedgerHiddenJettons();
  const [collapsed, setCollapsed] = useState(true);

  const show = ({ jetton }: JettonFull) => {
    if (isLedger) return markOfLedger(jetton.address, false);
    const master = parseAddress(jetton.address);
    if (master) markActive(master);
  };
  const limit: LimitConfig = { maxItems: 4, fullList: { type: 'jettons', isLedger } };
  const last = Math.min(items.length, limit.maxItems) - 1;
  return (
    <View>
      <Press role="button" expanded={!collapsed} onPress={() => setCollapsed(!collapsed)} style={styles.header}>
        <Text style={[Typography.semiBold20_28, { color: theme.textPrimary }]}>{t('jetton.hidden')}</Text>
        <Text style={[Typography.medium15_20, { color: theme.accent }]}>
          {collapsed ? t('common.show') : t('common.hide')}
        </Text>
      </Press>
      <AnimatedChildrenCollapsible
        collapsed={collapsed}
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
            rightActionLabel={t('common.show')}
          />
        )}
        showDivider={false}
        style={styles.list}
        limitConfig={limit}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 34,
    marginBottom: 8,
    paddingHorizontal: 16,
  },
  list: { gap: 16, paddingHorizontal: 16 },
});
