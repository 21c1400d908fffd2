import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Currency } from '@/core/money/assets';
import { AmountLine } from '@/ui/assets/AmountLine';
import { AssetRow } from '@/ui/assets/AssetRow';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { ChainIcon } from '@/ui/assets/ChainIcon';
import { CoinIcon } from '@/ui/assets/CoinIcon';
import { ScamLabel } from '@/ui/assets/ScamLabel';
import { Tag } from '@/ui/assets/Tag';
import { VerifiedBadge } from '@/ui/assets/VerifiedBadge';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { Press } from '@/ui/components/Press';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { Icon } from '@/ui/icons/Icon';
import { VerifiedIcon } from '@/ui/icons/VerifiedIcon';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';
import { GaslessInfoButton } from './GaslessInfoButton';

export interface CoinItemProps {
  /** On a raised sheet, a copy whose `surfaceOnBg` is the sheet's `surfaceOnElevation`. */
  theme: Theme;
  name: string;
  /** The second line, except where the user picks what to send. */
  description: string;
  /** Picks a picture of the app's own, else `imageUrl` is the picture. */
  currency?: Currency;
  imageUrl?: string | null;
  /** The exchange's name of the chain, for a badge on the picture. */
  blockchain?: string;
  /** A chip after the name, in place of the mark. */
  tag?: string;
  /** False for what only calls itself by a known name. */
  isVerified?: boolean;
  /** It imitates a well-known one. */
  isScam?: boolean;
  /** In base units. Absent while it isn't known. */
  balance?: bigint;
  decimals?: number;
  symbol: string;
  /** What `priceUSD` is the price of, in billionths; with no `priceUSD` nanotons. */
  priceNano?: bigint;
  priceUSD?: number;
  isGassless?: boolean;
  /** Set where the row hands its asset over. The gasless mark doesn't show there. */
  assetCallback?: unknown;
  /** A chevron in place of the balance. */
  withArrow?: boolean;
  isPressable?: boolean;
  onPress?: () => void;
  viewType?: AssetViewType;
  isSelected?: boolean;
}

/** The row of a coin or of a token that stands for money, at home and wherever one is picked. */
export const CoinItem = memo(function CoinItem(props: CoinItemProps) {
  const { theme, name, description, tag, isVerified = true, isScam, isGassless, assetCallback } = props;
  const { isPressable = true, onPress } = props;
  const isTransfer = props.viewType === AssetViewType.Transfer;

  const row = (
    <AssetRow
      theme={theme}
      icon={<Picture {...props} />}
      name={name}
      marks={
        <>
          {isGassless && !assetCallback ? <GaslessInfoButton /> : null}
          {!isTransfer && tag ? <Tag tag={tag} theme={theme} /> : null}
          {!isTransfer && !tag && isVerified ? <VerifiedIcon size={20} style={styles.mark} /> : null}
          {isScam ? <ScamLabel style={styles.mark} /> : null}
        </>
      }
      subtitle={
        isTransfer ? (
          <Balance {...props} />
        ) : (
          <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            {description}
          </Text>
        )
      }
      end={<End {...props} />}
      style={isTransfer && { backgroundColor: theme.surfaceOnElevation }}
    />
  );
  if (!isPressable) return <View style={styles.card}>{row}</View>;
  return (
    <Press
      role={props.isSelected === undefined ? 'button' : 'radio'}
      checked={props.isSelected}
      onPress={onPress}
      style={styles.card}
    >
      {row}
    </Press>
  );
});

function Picture({ theme, currency, imageUrl, blockchain, isVerified = true, viewType }: CoinItemProps) {
  const isTransfer = viewType === AssetViewType.Transfer;
  return (
    <View style={styles.picture}>
      <CoinIcon type={currency} url={imageUrl} />
      {isTransfer && isVerified ? <VerifiedBadge size={20} offset={2} theme={theme} /> : null}
      {!isTransfer && blockchain ? (
        <View style={styles.chain}>
          <ChainIcon blockchain={blockchain} size={21} />
        </View>
      ) : null}
    </View>
  );
}

function Balance({ theme, balance, decimals, symbol, viewType }: CoinItemProps) {
  const isTransfer = viewType === AssetViewType.Transfer;
  return (
    <AmountLine
      value={balance}
      decimals={decimals}
      symbol={symbol}
      theme={theme}
      style={isTransfer && [Typography.regular15_20, { color: theme.textSecondary }]}
      symbolStyle={!isTransfer && { color: theme.textSecondary, fontSize: 15, lineHeight: 20 }}
    />
  );
}

/** From here on, what an amount is worth may be too long for its line in some currency. */
const LARGE = 10n ** 12n;

function End(props: CoinItemProps) {
  const { theme, viewType, isSelected, withArrow, isPressable = true, priceNano, priceUSD } = props;
  if (viewType === AssetViewType.Transfer) {
    return isSelected === undefined ? null : <SelectionMark selected={isSelected} />;
  }
  if (withArrow) return <Icon name="chevronRight" size={16} color={theme.iconPrimary} />;
  if (!isPressable) return null;
  return (
    <View style={styles.balance}>
      <Balance {...props} />
      {priceNano === undefined ? null : (
        <PriceComponent
          amount={priceNano}
          priceUSD={priceUSD}
          theme={theme}
          hideCentsIfNull
          shrinks={priceNano >= LARGE}
          style={styles.price}
          textStyle={[Typography.regular15_20, { color: theme.textSecondary }]}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden', minHeight: ASSET_ITEM_HEIGHT },
  picture: { width: 46, height: 46, borderRadius: 23, backgroundColor: 'white' },
  chain: { position: 'absolute', right: -3, bottom: -3 },
  mark: { marginLeft: 6 },
  balance: { flexShrink: 1, alignItems: 'flex-end' },
  // Plain text, without its pill.
  price: { height: 20, alignSelf: 'flex-end', paddingHorizontal: 0, backgroundColor: 'transparent' },
});
