/*
 * Lists the tokens of the selected wallet and, on request, reads the state of its jetton wallets.
 * Four sources feed the list: the dollar jetton, the savings, the other jettons and the extra
 * currencies. Their shapes differ, so each is mapped onto the props of one shared `Row`, which
 * works out the fiat value. Savings and ordinary jettons go through `Jetton` on the way, which
 * adds the scam check and counts redraws.
 */
import { useQueries } from '@tanstack/react-query';
import { memo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useExtraCurrencyHints, useHintsFull } from '@/sync/jettons/hints';
import { heldAmount, type JettonFull } from '@/sync/jettons/hintsFull';
import { jettonWalletQuery } from '@/sync/jettons/jettonWallet';
import { getSpecialJetton, useVerifyJetton } from '@/sync/jettons/known';
import { useDisplayableJettons } from '@/sync/jettons/useDisplayableJettons';
import { useJetton } from '@/sync/jettons/useJetton';
import { usePrice } from '@/sync/prices/prices';
import { PressableChip } from '@/ui/components/PressableChip';
import { WImage } from '@/ui/components/WImage';
import { formatCurrency } from '@/ui/format/currency';
import { fiatText, fiatValue } from '@/ui/format/fiat';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Counted } from './Counted';

/** All that the selected wallet holds beside REZA. */
export function Tokens() {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  // Undefined while no account is selected. The hooks below are called all the same, as their
  // order must not change between renders.
  const owner = useSelectedAccount()?.addressString;
  const dollar = useJetton({ owner, master: getSpecialJetton(isTestnet) });
  const { savings, jettonsList } = useDisplayableJettons(owner);
  // The hint data is undefined until it arrives; the empty list lets the other tokens be drawn
  // meanwhile.
  const currencies = useExtraCurrencyHints(owner).data ?? [];
  return (
    <View role="list" aria-label="Tokens" style={[styles.list, { backgroundColor: theme.surfaceOnBg }]}>
      {dollar && <Row {...dollar} note={dollar.name} image={dollar.icon} price={dollar.prices} />}
      {savings.map((hint) => (
        <Jetton key={hint.jetton.address} hint={hint} note={hint.description} />
      ))}
      {jettonsList.map((hint) => (
        <Jetton key={hint.jetton.address} hint={hint} note={hint.jetton.name} />
      ))}
      {currencies.map(({ amount, preview }) => (
        <Row key={preview.id} {...preview} balance={heldAmount(amount)} note={`Extra currency ${preview.id}`} />
      ))}
    </View>
  );
}

/**
 * `memo` compares `hint` and `note` by identity, so a token is redrawn by its parent only if the
 * list holds a new object for it. All tokens count under the one name "token": three tokens drawn
 * once each make `renders.token` 3.
 */
const Jetton = memo(function Jetton({ hint, note }: { hint: JettonFull; note: string }) {
  const { balance, jetton, price } = hint;
  const { isSCAM } = useVerifyJetton({ ticker: jetton.symbol, master: jetton.address });
  // The spread supplies symbol, decimals and image. The props written after it win over fields of
  // the same name, so their order matters.
  return (
    <Counted name="token">
      <Row {...jetton} balance={heldAmount(balance)} note={note} price={price?.prices} isScam={isSCAM} />
    </Counted>
  );
});

interface RowProps {
  symbol: string;
  note: string;
  /**
   * In the token's smallest units, to be read together with `decimals`: 1500000 with 6 decimals is
   * 1.5 tokens.
   */
  balance: bigint | undefined;
  decimals: number;
  image?: string | null;
  /** Of one whole token, by currency code. */
  price?: Record<string, number>;
  isScam?: boolean;
}

function Row({ symbol, note, balance, decimals, image, price = {}, isScam }: RowProps) {
  const theme = useTheme();
  const [, currency] = usePrice();
  // An unknown balance hides the row altogether, while a balance of `0n` is still listed. The
  // hooks have to stay above this return.
  if (balance === undefined) return null;
  // `price` falls back to an empty object, so a token without prices can go through the same call.
  // When the result is null, the row shows the amount alone; the test against null lets a value of
  // zero through.
  const value = fiatValue(balance, { usd: 1, rates: price }, currency, decimals);
  return (
    <View role="listitem" style={styles.row}>
      <WImage src={image} width={40} height={40} borderRadius={20} />
      <View style={styles.name}>
        <View style={styles.symbol}>
          <Text numberOfLines={1} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
            {symbol}
          </Text>
          {isScam && (
            <Text style={[Typography.medium13_18, styles.scam, { backgroundColor: theme.accentRed }]}>SCAM</Text>
          )}
        </View>
        <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
          {note}
        </Text>
      </View>
      <View style={styles.amount}>
        <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
          <ValueComponent value={balance} decimals={decimals} precision={2} />
        </Text>
        {value !== null && (
          <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            {formatCurrency(fiatText(value), currency)}
          </Text>
        )}
      </View>
    </View>
  );
}

/** Reads the state of every jetton wallet when asked to. */
export function JettonWallets() {
  const network = useNetwork();
  const { data } = useHintsFull(useSelectedAccount()?.addressString);
  // Starts false, so that opening the page doesn't send one query per jetton wallet. Nothing sets
  // it back, so a second press changes nothing.
  const [isReading, setIsReading] = useState(false);
  // If the press comes before the hints, this stays empty and the chip says "0 of 0"; the queries
  // start once `data` is there.
  const addresses = isReading && data ? data.hints.map(({ walletAddress }) => walletAddress.address) : [];
  // `combine` reduces the results to a number. A wallet counts once its query has data, so with
  // three hints and one still loading the chip says "2 of 3 jetton wallets read".
  const known = useQueries({
    queries: addresses.map((address) => jettonWalletQuery(address, network)),
    combine: (wallets) => wallets.filter((wallet) => wallet.data).length,
  });
  const text = isReading ? `${known} of ${addresses.length} jetton wallets read` : 'Read all jetton wallets';
  return (
    <PressableChip
      text={text}
      onPress={() => setIsReading(true)}
      style={[styles.wallets, { backgroundColor: useTheme().surfaceOnBg }]}
    />
  );
}

const styles = StyleSheet.create({
  list: { marginHorizontal: 16, borderRadius: 20, paddingVertical: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16, paddingVertical: 10 },
  name: { flex: 1 },
  symbol: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  scam: { paddingHorizontal: 6, borderRadius: 6, color: 'white' },
  amount: { alignItems: 'flex-end' },
  wallets: { alignSelf: 'center' },
});
