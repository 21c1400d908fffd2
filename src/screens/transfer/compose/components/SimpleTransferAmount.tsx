/*
 * Draws the amount section of a transfer: a row that opens the asset picker, the balance with a
 * button that sends it all, the amount field, its error and a chip that offers another jetton. It
 * keeps no state of its own: the values come in with the props, and each key press, pick or tap
 * goes back out through a callback. When isFixed is set, the same layout becomes read-only: the
 * picker row and the field are disabled, and the button, chevron and chip are gone.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeInUp, FadeOut, FadeOutDown } from 'react-native-reanimated';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { mapJettonToMasterState } from '@/sync/jettons/masterState';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { JettonIcon } from '@/ui/assets/JettonIcon';
import { ScamLabel } from '@/ui/assets/ScamLabel';
import { AmountInput } from '@/ui/components/AmountInput';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { Press } from '@/ui/components/Press';
import { PressableChip } from '@/ui/components/PressableChip';
import { WImage } from '@/ui/components/WImage';
import { formatInputAmount } from '@/ui/format/inputAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { Icon } from '@/ui/icons/Icon';
import { coins } from '@/ui/logos/coins';
import { raisedTheme } from '@/ui/theme/raisedTheme';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SectionCard } from '@/ui/transfer/SectionCard';
import type { AmountState } from '../../data/sendState';
import { SelectedInput } from '../data/selectedInput';

interface AmountProps extends AmountState {
  isSolana: boolean;
  onInputFocus: (section: SelectedInput) => void;
}

/**
 * Shown while the balance or the symbol is undefined. A balance of zero is known and is drawn as a
 * number.
 */
const UNKNOWN = '...';

/**
 * Memoized, so it renders again only when a prop, the theme or other context changes. A callback
 * that the caller creates anew on each render would undo that. AssetChoice gets the whole props
 * object and isn't memoized, so it renders along with this component, also on each change of the
 * amount.
 */
export const SimpleTransferAmount = memo(function SimpleTransferAmount(props: AmountProps) {
  const { amount, setAmount, amountError, priceText, balance, onAddAll, symbol, decimals } = props;
  const { isFixed, shouldChangeJetton, nuvelaTargetSymbol, onChangeJetton, onInputFocus } = props;
  const theme = useTheme();
  // Passes an updater rather than a text, because formatInputAmount needs the previous amount
  // beside the new text. Reading the previous one inside the updater keeps it right when two
  // changes arrive before a render.
  const type = (text: string) =>
    setAmount((previous) => formatInputAmount(text, decimals, { skipFormattingDecimals: true }, previous));

  // While the balance is undefined the send-all button stays visible but disabled, so onAddAll
  // isn't called without a balance. The chip needs both shouldChangeJetton and an amount that
  // isn't fixed; a missing nuvelaTargetSymbol leaves an empty place in its text.
  return (
    <SectionCard>
      <AssetChoice {...props} />
      <ItemDivider marginHorizontal={0} />
      <View style={styles.balanceLine}>
        <Text style={[Typography.regular15_20, styles.fill, { color: theme.textSecondary }]}>
          {`${t('common.balance')}: `}
          {balance === undefined ? (
            UNKNOWN
          ) : (
            <ValueComponent value={balance} decimals={decimals} precision={4} suffix={symbol && ` ${symbol}`} />
          )}
        </Text>
        {isFixed ? null : (
          <Press role="button" disabled={balance === undefined} onPress={onAddAll}>
            <Text style={[Typography.medium15_20, { color: theme.accent }]}>{t('transfer.sendAll')}</Text>
          </Press>
        )}
      </View>
      <AmountInput
        value={amount}
        onValueChange={type}
        onFocus={isFixed ? undefined : () => onInputFocus(SelectedInput.AMOUNT)}
        editable={!isFixed}
        ticker={symbol}
        suffix={priceText}
        isWrong={amountError !== undefined}
      />
      {amountError ? (
        <Animated.View entering={FadeIn} exiting={FadeOut.duration(100)} style={styles.error} aria-live="polite">
          <Text style={[Typography.regular13_18, { color: theme.accentRed }]}>{amountError}</Text>
        </Animated.View>
      ) : null}
      {shouldChangeJetton && !isFixed ? (
        <Animated.View entering={FadeInUp} exiting={FadeOutDown} style={styles.chip}>
          <PressableChip
            text={t('transfer.changeJetton', { symbol: nuvelaTargetSymbol ?? '' })}
            onPress={onChangeJetton}
            style={{ backgroundColor: theme.accent }}
            textStyle={{ color: theme.white }}
          />
        </Animated.View>
      ) : null}
    </SectionCard>
  );
});

/**
 * The row with the icon, symbol and scam label of the chosen asset. The label depends on isSCAM
 * alone, so it also shows on a fixed transfer, where the row can't be pressed.
 */
function AssetChoice(props: AmountProps) {
  const { isFixed, selectedAsset, onAssetSelected, isSolana, symbol, isSCAM, logoURI, jetton } = props;
  const theme = useTheme();
  const { navigateAssets } = useTypedNavigation();
  const isLedger = useScreenAccount()?.isLedger;
  // The picker is another screen, so the choice comes back through onAssetSelected and not as a
  // result of this call. The current asset goes along, as do isSolana and isLedger; the latter is
  // undefined when there is no account.
  const choose = () =>
    navigateAssets({
      simpleTransferAssetCallback: onAssetSelected,
      selectedAsset,
      viewType: AssetViewType.Transfer,
      isSolana,
      isLedger,
    });
  return (
    <Press role="button" disabled={isFixed} onPress={choose} style={styles.asset}>
      <AssetIcon selectedAsset={selectedAsset} logoURI={logoURI} jetton={jetton} />
      <View style={styles.fill}>
        <Text numberOfLines={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
          {symbol ?? UNKNOWN}
        </Text>
        {isSCAM ? <ScamLabel /> : null}
      </View>
      {isFixed ? null : <Icon name="chevronRight" size={16} color={theme.iconPrimary} />}
    </Press>
  );
}

/** By the kind of asset, never by its symbol: anybody can issue a token that is called like a coin. */
function AssetIcon({ selectedAsset, logoURI, jetton }: Pick<AmountState, 'selectedAsset' | 'logoURI' | 'jetton'>) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  // A jetton is settled first, whatever selectedAsset says. It needs the network, since its master
  // state is mapped differently for testnet.
  if (jetton) {
    return (
      <JettonIcon
        size={46}
        jetton={mapJettonToMasterState(jetton, isTestnet)}
        theme={raisedTheme(theme)}
        isTestnet={isTestnet}
      />
    );
  }
  // Without a selected asset the kind is 'address', which gets the built-in reza picture. For
  // example, undefined gives coins.reza, 'solana' gives coins.sol, and any other kind has no
  // built-in picture and relies on logoURI.
  const kind = selectedAsset?.type ?? 'address';
  return (
    <WImage
      requireSource={kind === 'address' ? coins.reza : kind === 'solana' ? coins.sol : undefined}
      src={logoURI}
      width={46}
      height={46}
      borderRadius={23}
      style={{ backgroundColor: theme.divider }}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  asset: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  balanceLine: { flexDirection: 'row', gap: 12, marginBottom: 12 },
  error: { marginTop: 8 },
  chip: { marginTop: 12, alignSelf: 'flex-start' },
});
