/*
 * Shows the currency choice, a strip of market figures and the list of known parties, each from
 * its own hooks. Choosing a currency writes it through the shared hook, and the price component is
 * left to pick it up by itself. Figures that haven't arrived are undefined, and the strip leaves
 * their place empty instead of waiting for all of them. The list of parties depends on the
 * network, so switching it changes who is listed.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useSpecialJetton } from '@/sync/jettons/specialJetton';
import { useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { useRates } from '@/sync/prices/rates';
import { useUSDeStakingApy } from '@/sync/prices/usde';
import { useGaslessConfig } from '@/sync/transfers/gasless';
import { Avatar } from '@/ui/avatars/Avatar';
import { NATIVE_DISPLAY_SYMBOL, PrimaryCurrency } from '@/ui/format/currency';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Chip } from '../gallery/Chip';

/** What the selected wallet's user counts in. */
export function Currencies() {
  // The setter gets the value of the enum member, the same string that the chip shows and that is
  // compared to mark the selected one.
  const [currency, setCurrency] = usePrimaryCurrency();
  return (
    <View role="tablist" aria-label="Currency" style={styles.chips}>
      {Object.values(PrimaryCurrency).map((code) => (
        <Chip key={code} text={code} selected={code === currency} onPress={() => setCurrency(code)} />
      ))}
    </View>
  );
}

/** One REZA, its change within a day, what the dollar jetton is worth in it, and what staked USDe earns. */
export function Market() {
  const theme = useTheme();
  // The rates are asked for in lower case but read under `TON` and `USD`. Any missing step of the
  // chain ends in undefined, which draws an empty text.
  const change = useRates(['ton'], ['usd'])?.rates.TON?.diff24h?.USD;
  const dollars = useSpecialJetton(useSelectedAccount()?.address);
  const relay = useGaslessConfig()?.relay_address;
  const apy = useUSDeStakingApy()?.apy;
  const text = [Typography.regular15_20, { color: theme.textSecondary }];
  // The price is that of `10n ** 9n` smallest units, which make one whole coin. `toTon` and `apy`
  // are compared with undefined, so that a zero is still shown.
  return (
    <View style={[styles.box, styles.market, { backgroundColor: theme.surfaceOnBg }]}>
      <View role="status" aria-label="Price">
        <PriceComponent amount={10n ** 9n} theme={theme} showSign textStyle={{ color: theme.textUnchangeable }} />
      </View>
      <Text style={text}>{change}</Text>
      {dollars?.toTon !== undefined && (
        <Text role="status" aria-label="Dollar jetton" style={text}>
          <ValueComponent value={dollars.toTon} precision={2} suffix={` ${NATIVE_DISPLAY_SYMBOL} in dollars`} />
        </Text>
      )}
      <Text style={text}>{relay && 'Fees payable in jettons'}</Text>
      <Text style={text}>{apy !== undefined && `USDe earns ${apy} % a year`}</Text>
    </View>
  );
}

/** Everybody whom the app knows by itself. */
export function Parties() {
  // The map is keyed by address, so its keys serve both as list keys and as all that a `Party`
  // needs.
  const known = useKnownWallets(useNetwork().isTestnet);
  return (
    <View role="list" aria-label="Parties" style={[styles.box, { backgroundColor: useTheme().surfaceOnBg }]}>
      {Array.from(known.keys(), (address) => (
        <Party key={address} address={address} />
      ))}
    </View>
  );
}

function Party({ address }: { address: string }) {
  const theme = useTheme();
  const known = useKnownWallets(useNetwork().isTestnet);
  const forced = useForcedAvatarType({ address });
  // The assertion holds because `Parties` takes the address from the keys of the map for the same
  // network. A `Party` drawn with any other address would fail here on undefined.
  const { name, requireMemo } = known.get(address)!;
  // `filter` drops whatever doesn't apply. A party with both gives "needs a comment, belongs to"
  // and the type; one with neither joins to an empty string, for which the text below falls back
  // to "known".
  const notes = [requireMemo && 'needs a comment', forced && `belongs to ${forced.type}`].filter(Boolean);
  return (
    <View role="listitem" style={styles.party}>
      <Avatar id={address} address={address} knownWallets={known} forcedAvatar={forced?.type} size={40} theme={theme} />
      <View>
        <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>{name}</Text>
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{notes.join(', ') || 'known'}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 16 },
  box: { marginHorizontal: 16, borderRadius: 20, paddingVertical: 8 },
  market: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12, padding: 16 },
  party: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16, paddingVertical: 10 },
});
