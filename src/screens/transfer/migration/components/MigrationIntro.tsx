/*
 * Shows which old wallets hold coins and lets the user start moving them. The list from
 * `useOldWalletsBalances` drives both the rows and the state of the button. Nothing is signed or
 * sent here: a press on the button calls `onStart`, and the parent takes over from there.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { type OldWallet, useOldWalletsBalances } from '@/sync/chain/oldWallets';
import { WalletAddress } from '@/ui/addresses/WalletAddress';
import { migrationFigure } from '@/ui/animations/migrationFigure';
import { LottieAnimView } from '@/ui/components/LottieAnimView';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { Rows } from '@/ui/transfer/rows';

export function MigrationIntro({ onStart }: { onStart: () => void }) {
  const theme = useTheme();
  // Closing the sheet goes back without calling `onStart`, so no migration begins.
  const { goBack } = useTypedNavigation();
  const wallets = useOldWalletsBalances();
  // True for a list that isn't there yet as well as for an empty one; `loading` below tells the
  // two apart. Being a constant, it also proves to TypeScript that `wallets` is defined where the
  // rows are made, so `wallets.map` needs no check of its own.
  const isEmpty = !wallets?.length;
  // Without a list there are a note and a loading button, with an empty list a disabled secondary
  // one. From one wallet on, the button takes its default look and can be pressed.
  const button = (
    <>
      {wallets ? null : <LoadingNote />}
      <RoundButton
        title={t('common.start')}
        display={isEmpty ? 'secondary' : 'default'}
        disabled={isEmpty}
        overrideDisabledDisplay
        loading={!wallets}
        onPress={onStart}
      />
    </>
  );
  return (
    <>
      <SheetHeader title={t('migrate.title')} onClosePressed={goBack} />
      <ConfirmationFrame button={button}>
        <View style={styles.head}>
          <LottieAnimView source={migrationFigure} style={styles.figure} autoPlay loop autoPlayIos={500} />
          <Text style={[Typography.semiBold27_32, styles.text, { color: theme.textPrimary }]}>
            {t('migrate.title')}
          </Text>
          <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
            {t('migrate.subtitle')}
          </Text>
          <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
            {t('migrate.onlyCoins')}
          </Text>
        </View>
        {isEmpty ? null : (
          <Rows>
            {wallets.map((wallet) => (
              <OldWalletRow key={wallet.address.toRawString()} {...wallet} />
            ))}
          </Rows>
        )}
      </ConfirmationFrame>
    </>
  );
}

/**
 * Gets the fields of an `OldWallet` as props, spread by the list above, which uses the raw address
 * as the key because that form doesn't depend on the network or the bounce flag.
 */
function OldWalletRow({ address, balance }: OldWallet) {
  const theme = useTheme();
  // The text form of a TON address carries a testnet flag, so the same wallet is written
  // differently on each network.
  const { isTestnet } = useNetwork();
  return (
    <View style={styles.row}>
      <WalletAddress
        address={address}
        value={address.toString({ testOnly: isTestnet })}
        bounceable
        ellipsize={{ start: 4, end: 10 }}
        limitActions
        theme={theme}
        textStyle={[Typography.regular15_20, { color: theme.textSecondary }]}
        previewBackgroundColor={theme.surfaceOnElevation}
      />
      <ValueComponent
        value={balance}
        precision={4}
        suffix={` ${NATIVE_DISPLAY_SYMBOL}`}
        fontStyle={[Typography.medium17_24, { color: theme.textPrimary }]}
      />
    </View>
  );
}

/**
 * `flexWrap` in `row` lets the balance drop below the address where both don't fit on one line, as
 * with large type. `columnGap` keeps them 12 apart while they share a line.
 */
const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 12, paddingVertical: 8 },
  figure: { width: 140, height: 140 },
  text: centredText,
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', columnGap: 12 },
});
