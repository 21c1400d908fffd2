/*
 * Leads through three steps without a counter: no phrase means entering the words, a phrase
 * without wallets means choosing them, and both together mean securing them. Each step moves on by
 * filling in the next value, and going back clears it again. During the last step a prefetcher is
 * mounted for each chosen wallet.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FadeIn, FadeOutDown } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getAppState } from '@/core/appState/appState';
import { systemFragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useBackKey } from '@/navigation/useBackKey';
import { isIos } from '@/platform/os';
import { useLongAbsence } from '@/security/lock/useLongAbsence';
import { PassingView } from '@/security/passcode/PassingView';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { HoldingsPrefetcher } from './components/HoldingsPrefetcher';
import { WalletSecurePasscodeComponent } from './components/WalletSecurePasscodeComponent';
import { WalletSelectVersionsComponent } from './components/WalletSelectVersionsComponent';
import { WalletWordsComponent } from './components/WalletWordsComponent';
import type { MissingWallet } from './data/missingWallets';
import { withoutFirst } from './data/phraseEntry';

/** Brings a wallet in by its recovery phrase: the words, then the wallets that they open, then their protection. */
export const WalletImportFragment = systemFragment(WalletImportScreen);

function WalletImportScreen() {
  const { top, bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  const { additionalWallet } = useParams<'WalletImport'>();
  const [phrase, setPhrase] = useState<string | null>(null);
  // Empty stands for not chosen yet, so an empty list from the choice would leave the user where
  // they are.
  const [wallets, setWallets] = useState<readonly MissingWallet[]>([]);
  /** Of a phrase that was entered before a long absence. */
  const [wordsLeft, setWordsLeft] = useState<readonly string[]>();

  // Leads back to an empty entry: takePhrase has already cleared the words left over from an
  // absence.
  const forgetPhrase = () => setPhrase(null);
  const takePhrase = (entered: string) => {
    setPhrase(entered);
    setWordsLeft(undefined);
  };
  // Registered at all three steps, but without effect while the words are still being entered or
  // when the app already has an address.
  useLongAbsence(() => {
    // Other wallets have a PIN code. Without any, whoever holds the phone could choose one, and have this wallet.
    if (phrase === null || getAppState().addresses.length > 0) return;
    // Only what withoutFirst keeps goes back to the entry step. The whole phrase is not held any
    // longer, so the user has to complete it again.
    setWordsLeft(withoutFirst(phrase.split(' ')));
    setPhrase(null);
    // Without this, the next phrase would skip the choice and go straight to securing the wallets
    // chosen for the earlier one.
    setWallets([]);
  });
  // Only the middle step takes the back key here. In the last one the securing component gets an
  // onBack that empties the wallets, which returns to the choice.
  const isChoosing = phrase !== null && wallets.length === 0;
  useBackKey(isChoosing ? forgetPhrase : undefined);

  // The insets differ by step: the entry gets the top one here, the choice gets both, with no
  // bottom one on iOS, and the last step gets none from its wrapper.
  return (
    <View style={styles.fill}>
      {phrase === null ? (
        <PassingView exiting={FadeOutDown} style={[styles.fill, { paddingTop: top }]}>
          <ScreenHeader onBackPressed={goBack} style={styles.header} />
          <WalletWordsComponent wordsLeft={wordsLeft} onComplete={takePhrase} />
        </PassingView>
      ) : wallets.length === 0 ? (
        <PassingView
          entering={FadeIn}
          style={[styles.fill, { paddingTop: top, paddingBottom: isIos ? 0 : bottom + 16 }]}
        >
          <ScreenHeader onBackPressed={forgetPhrase} style={styles.header} />
          <WalletSelectVersionsComponent mnemonics={phrase} onContinue={setWallets} />
        </PassingView>
      ) : (
        <PassingView entering={FadeIn} style={styles.fill}>
          {wallets.map(({ address, version }) => (
            <HoldingsPrefetcher key={version} address={address} />
          ))}
          <WalletSecurePasscodeComponent
            mnemonics={phrase}
            versions={wallets.map(({ version }) => version)}
            import
            additionalWallet={additionalWallet}
            onBack={() => setWallets([])}
          />
        </PassingView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { paddingHorizontal: 16 },
});
