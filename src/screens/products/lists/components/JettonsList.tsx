/*
 * Lists an account's extra currencies and jettons, with a header button that opens the filter
 * dialog. The hints, the known jettons and the hidden check go through listedTokens together with
 * the filter, and the result picks the body: rows, placeholders, or a note that nothing was found.
 * The filter is local state that the dialog replaces when it is applied. A changed filter also
 * changes the body's key, so the body mounts anew and fades in as a whole.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, FadeIn } from 'react-native-reanimated';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { HintFilter } from '@/sync/jettons/hintFilter';
import { useExtraCurrencyHints, useHintsFull } from '@/sync/jettons/hints';
import { useKnownJettons } from '@/sync/jettons/known';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { HeaderButton } from '@/ui/components/HeaderButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import type { DialogHandle } from '@/ui/feedback/dialogs';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { OnSheet } from '@/ui/theme/OnSheet';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ExtraCurrencyProductItem } from '../../components/rows/ExtraCurrencyProductItem';
import { PlaceholderRow } from '../../components/rows/JettonPlaceholder';
import { JettonProductItem } from '../../components/rows/JettonProductItem';
import { useIsJettonHidden } from '../../data/hiddenJettons';
import { type ListedToken, listedTokens } from '../data/listedTokens';
import { openFilterDialog } from './openFilterDialog';
import { RowList } from './RowList';

/**
 * One shared empty array, the fallback for missing data and also the filter's first value. The
 * entering animation is skipped only while the filter is this very object, so a fresh [] in its
 * place would make the first display fade in.
 */
const none: readonly never[] = [];
/**
 * Rows and placeholders share this height, so the tokens land where the placeholders were.
 */
const itemStyle = { height: ASSET_ITEM_HEIGHT };
const refiltered = FadeIn.duration(300).easing(Easing.bezier(0.25, 0.1, 0.25, 1));

/** Every token of the account, under a filter that lasts as long as the screen. */
export function JettonsList({ isLedger }: { isLedger: boolean }) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { goBack } = useTypedNavigation();
  const owner = useAccountOfKind(isLedger)?.address;
  const { data: currencies = none } = useExtraCurrencyHints(owner);
  // Stays undefined until there is data. hints falls back to an empty array, so only holdings can
  // tell "not loaded" from "has none".
  const { data: holdings } = useHintsFull(owner);
  const hints = holdings?.hints ?? none;
  const known = useKnownJettons(isTestnet);
  const isHidden = useIsJettonHidden(isLedger);

  const [filter, setFilter] = useState<readonly HintFilter[]>(none);
  const dialog = useRef<DialogHandle>(null);
  // The dialog is opened by a call and isn't part of this tree, so the screen has to remove it
  // when it unmounts.
  useEffect(() => () => dialog.current?.remove(), []);
  const askForFilter = () => {
    dialog.current = openFilterDialog(filter, setFilter);
  };

  // When this is empty, the body has two readings. Without holdings, or with a filter of exactly
  // 'scam', placeholders are drawn, and the loading note joins them only while holdings are
  // missing. Otherwise the not-found text appears: ['verified', 'balance'] joins to
  // 'verified,balance', which isn't 'scam'.
  const tokens = listedTokens({ currencies, hints, isHidden, known, isTestnet }, filter);
  const shared = { card: true, last: true, ledger: isLedger, jettonViewType: AssetViewType.Default, itemStyle };
  return (
    <View style={styles.fill}>
      <SheetHeader
        title={t('jetton.productButtonTitle')}
        onBackPressed={goBack}
        rightButton={
          <HeaderButton label={t('jetton.filter')} onPress={askForFilter}>
            <Icon name="filter" size={18} color={filter.length ? theme.accent : theme.iconNav} />
          </HeaderButton>
        }
      />
      {/* Rows are recycled, so they can't move to their new places one by one. */}
      <Animated.View key={filter.join()} entering={filter === none ? undefined : refiltered} style={styles.fill}>
        <OnSheet>
          {owner && tokens.length > 0 ? (
            <RowList
              data={tokens}
              getItemType={typeOf}
              renderItem={({ item }) =>
                item.type === 'extra' ? (
                  <ExtraCurrencyProductItem {...shared} currency={item.currency} />
                ) : (
                  <JettonProductItem {...shared} hint={item.hint} owner={owner} />
                )
              }
            />
          ) : !holdings || filter.join() === 'scam' ? (
            <View style={styles.placeholders}>
              {/* Above the rows, which fill a small phone. */}
              {holdings ? null : <LoadingNote />}
              {[1, 2, 3, 4, 5].map((row) => (
                <PlaceholderRow key={row} style={[styles.placeholder, itemStyle]} />
              ))}
            </View>
          ) : (
            <Text style={[Typography.regular17_24, styles.empty, { color: theme.textSecondary }]}>
              {t('jetton.jettonsNotFound')}
            </Text>
          )}
        </OnSheet>
      </Animated.View>
    </View>
  );
}

/**
 * Tells FlashList which rows may be recycled into one another; the two types are drawn by
 * different components.
 */
const typeOf = ({ type }: ListedToken) => type;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  placeholders: { gap: 8, padding: 16 },
  placeholder: { borderRadius: 20 },
  empty: { marginVertical: 'auto', padding: 32, ...centredText },
});
