import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import type { Address } from '@/ton/address';
import type { AssetViewType } from '@/ui/assets/assetViewType';
import { Press, type PressProps } from '@/ui/components/Press';
import { SwipeRow } from '@/ui/components/SwipeRow';
import type { SelectParams } from '../../data/selectParams';

export interface JettonProductItemProps {
  hint: JettonFull;
  owner: Address;
  /** `Default` when absent. */
  jettonViewType?: AssetViewType;
  /** Stands where home shows the price. */
  description?: string;
  selectParams?: SelectParams<JettonFull>;
  /** The wallet is a hardware wallet. */
  ledger?: boolean;
  /** What the row gives way to when it is swiped to the left. */
  rightAction?: (hint: JettonFull) => void;
  rightActionIcon?: ReactNode;
  /** What `rightAction` is called. */
  rightActionLabel?: 'common.hideWithName' | 'common.showWithName';
  /** Stands alone, in place of being `first` or `last` of a joined group. */
  card?: boolean;
  first?: boolean;
  last?: boolean;
  single?: boolean;
  /** Of the row's surface. */
  itemStyle?: StyleProp<ViewStyle>;
}

interface JettonFrameProps extends Pick<PressProps, 'role' | 'checked' | 'onPress'> {
  item: JettonProductItemProps;
  children: ReactNode;
}

/** What a jetton's row is pressed and swiped by. */
export function JettonFrame({ item, children, ...press }: JettonFrameProps) {
  const { hint, rightAction, rightActionIcon, rightActionLabel = 'common.hideWithName' } = item;
  if (!rightAction) {
    return (
      <Press {...press} style={styles.card}>
        {children}
      </Press>
    );
  }
  return (
    <SwipeRow
      {...press}
      icon={rightActionIcon}
      label={t(rightActionLabel, { name: hint.jetton.name })}
      onAction={() => rightAction(hint)}
      style={item.card ? styles.card : cornersIn(item)}
    >
      {children}
    </SwipeRow>
  );
}

const cornersIn = ({ first, last, single }: JettonProductItemProps): ViewStyle => ({
  borderTopStartRadius: first || single ? 20 : 0,
  borderTopEndRadius: first || single ? 20 : 0,
  borderBottomStartRadius: last || single ? 20 : 0,
  borderBottomEndRadius: last || single ? 20 : 0,
});

const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden' },
});
