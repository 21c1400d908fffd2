/*
 * Finds the wallets of a phrase that can still be added, lists them with their balances and passes
 * the chosen ones on. The search runs once on opening and fills `wallets`; the choice is kept
 * apart, as versions, and the two are matched only when the user continues. Each row also mounts a
 * prefetcher, so what the wallets hold is already being read while the user decides.
 */
import { useQueries } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { WalletVersions } from '@/ton/wallets/versions';
import { Heading } from '@/ui/components/Heading';
import { RoundButton } from '@/ui/components/RoundButton';
import { showAlert } from '@/ui/feedback/showAlert';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { coinsQuery } from '../data/holdings';
import { type MissingWallet, missingWallets, offeredVersions } from '../data/missingWallets';
import { HoldingsPrefetcher } from './HoldingsPrefetcher';
import { VersionRow } from './VersionRow';

interface WalletSelectVersionsProps {
  /** The 24 words of a recovery phrase, joined by single blanks. */
  mnemonics: string;
  /** Takes at least one wallet, in the order in which they were chosen. */
  onContinue: (wallets: readonly MissingWallet[]) => void;
}

/** Lets the user choose which wallets of a recovery phrase the app takes. */
export function WalletSelectVersionsComponent({ mnemonics, onContinue }: WalletSelectVersionsProps) {
  const network = useNetwork();
  // Null means that the search is still running, and keeps the button in its loading state; an
  // empty list means that nothing was found.
  const [wallets, setWallets] = useState<readonly MissingWallet[] | null>(null);
  const [chosen, setChosen] = useState(offeredVersions);

  // One query for each wallet found, so the list grows from none as soon as the search ends.
  const coins = useQueries({ queries: (wallets ?? []).map(({ address }) => coinsQuery(address, network)) });
  // True for an empty list as well: during the search the button alone shows the waiting, and the
  // note appears once there are wallets whose balances are not yet read.
  const isRead = coins.every(({ data }) => data);

  // Reads the phrase and the network as they are on opening. A later change of either does not
  // start another search, so a new phrase needs a new mount.
  const find = useEffectEvent(() => missingWallets(mnemonics.split(' '), network).then(setWallets));
  useEffect(() => {
    find();
  }, []);

  // A version chosen again goes to the end: from [A, B], two presses on A give [B] and then [B,
  // A]. The updater works on the latest list, so quick presses don't undo each other.
  const toggle = (version: WalletVersions) =>
    setChosen((versions) =>
      versions.includes(version) ? versions.filter((other) => other !== version) : [...versions, version],
    );

  const goOn = () => {
    // Walks through `chosen` and not `wallets`, which keeps the order of choice. A chosen version
    // without a wallet in the list yields an empty array and drops out, so the check below counts
    // real wallets only.
    const taken = chosen.flatMap((version) => wallets?.find((wallet) => wallet.version === version) ?? []);
    if (taken.length > 0) onContinue(taken);
    else showAlert(t('wallets.noVersionTitle'), t('wallets.noVersionDescription'));
  };

  return (
    <View style={styles.fill}>
      <ScrollView contentContainerStyle={styles.content}>
        <Heading title={t('wallets.choose_versions')} style={styles.heading} />
        {wallets?.map((wallet) => (
          <Animated.View key={wallet.version} entering={FadeIn}>
            <HoldingsPrefetcher address={wallet.address} />
            <VersionRow
              wallet={wallet}
              isChosen={chosen.includes(wallet.version)}
              onToggle={() => toggle(wallet.version)}
            />
          </Animated.View>
        ))}
        {isRead ? null : <LoadingNote />}
      </ScrollView>
      <RoundButton title={t('common.continue')} loading={wallets === null} onPress={goOn} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { padding: 16, gap: 16 },
  heading: { marginBottom: 8 },
  button: { marginHorizontal: 16, marginTop: 16 },
});
