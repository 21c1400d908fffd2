/*
 * Turns the route's params into one address to receive at and shows it with buttons to share it or
 * to fund it from elsewhere. ReceiveScreen builds a Receiving for TON or Solana, or gets null;
 * only a non-null one reaches Details. An effect reports an unusable address and leaves the screen
 * when there is nothing to show. VerifyButton is added for a Ledger account when the Receiving has
 * an owner.
 */
import { useRoute } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { type HostInstance, ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MaestraEvent } from '@/core/analytics/marketing';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { isIos } from '@/platform/os';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useJettonContent } from '@/sync/jettons/masterContent';
import { useJetton } from '@/sync/jettons/useJetton';
import { type Address, parseFriendlyAddress } from '@/ton/address';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { AddressCard } from './components/AddressCard';
import { type Receiving, receivingOnSolana, receivingOnTon } from './data/receiving';
import { shareAddress } from './data/shareAddress';
import { verifyLedger } from './data/verifyLedger';

/** Shows one address as a code, to be scanned, copied or shared. */
export const ReceiveFragment = fragment(ReceiveScreen);

function ReceiveScreen() {
  const params = useParams<'Receive'>();
  const navigation = useTypedNavigation();
  const network = useNetwork();
  const account = useScreenAccount();
  const isBounceable = useOwnBounceable(account?.isLedger);
  const isSolanaRoute = useRoute().name.startsWith('Solana');
  useTrackPageView(MaestraEvent.ViewReceivePage);

  const isTon = params.type === 'ton';
  const own = account && { address: account.address, isBounceable };
  // Any type other than 'ton' is handled as Solana, which uses only params.addr and ignores the
  // account and the network.
  const receiving = isTon ? receivingOnTon(params, own, network) : receivingOnSolana(params.addr);

  const isEmpty = receiving === null;
  // A missing TON address isn't invalid by itself, only one that is given and doesn't parse. The
  // isTon guard keeps Solana addresses, which have another format, away from the TON parser.
  const isInvalid = isEmpty || (isTon && !!params.addr && !parseFriendlyAddress(params.addr));
  // An address that doesn't parse brings an alert, but the screen stays as long as there is a
  // Receiving; with null it also goes back. Both are side effects and so mustn't happen during
  // render. With booleans as dependencies, a new receiving object alone doesn't repeat the alert.
  useEffect(() => {
    if (isInvalid) showAlert(t('common.error'), t('transfer.error.invalidAddress'));
    if (isEmpty) navigation.goBack();
  }, [isInvalid, isEmpty, navigation]);

  // An empty name counts as missing in the title, which then falls back to a symbol picked by the
  // route's name, not by params.type.
  const { name, icon } = params.asset?.content ?? {};
  return (
    <View style={styles.fill}>
      <SheetHeader
        title={t(receiving?.cardAccount ? 'receive.deposit' : 'receive.title', {
          name: name || (isSolanaRoute ? 'SOL' : NATIVE_DISPLAY_SYMBOL),
        })}
        onBackPressed={navigation.goBack}
        onClosePressed={navigation.popToTop}
      />
      {receiving ? <Details receiving={receiving} name={name} icon={icon} /> : null}
    </View>
  );
}

/**
 * As a component of its own it can call hooks that need a non-null Receiving, which ReceiveScreen
 * couldn't do conditionally.
 */
function Details({ receiving, name, icon }: { receiving: Receiving; name?: string; icon?: string | null }) {
  const { chain, address, link, owner, master, cardAccount } = receiving;
  const theme = useTheme();
  const toaster = useToaster();
  const { bottom } = useSafeAreaInsets();
  const { isTestnet: testOnly } = useNetwork();
  const navigation = useTypedNavigation();
  // The owner's record of the token comes first. Only when there is none is the content of its
  // master asked for, and that then supplies the ticker.
  const jetton = useJetton({ owner, master });
  // Before its first deposit the wallet has no record of a token.
  const content = useJettonContent(jetton ? null : master);
  const isLedger = useScreenAccount()?.isLedger;
  // AddressCard fills this ref, and it is read only when share is pressed, so that shareAddress
  // gets the card as mounted then, or null.
  const card = useRef<HostInstance>(null);

  const navigateToExchanges = () => {
    // A card account takes precedence over the chain, and the return keeps the wallet variants
    // below from opening as well.
    if (cardAccount) return navigation.navigateExchanges({ type: 'nuvela', nuvelaAccount: cardAccount });
    // With a master the ticker is the first non-empty of the record's symbol, the content's symbol
    // and the name, or else ''. With no record and a content symbol of 'USDT' it is 'USDT'.
    // Without a master it is 'TON', even if a name was passed.
    navigation.navigateExchanges(
      chain === 'solana'
        ? { type: 'solana-wallet', address, ticker: name || 'SOL' }
        : {
            type: 'wallet',
            address,
            ticker: master ? jetton?.symbol || content?.symbol || name || '' : 'TON',
            tokenContract: master?.toString({ testOnly }),
          },
    );
  };
  // The wallet itself may hold none of the account's token.
  const token = cardAccount?.cryptoCurrency?.tokenContract && (jetton?.symbol || cardAccount.cryptoCurrency.ticker);

  // onlySymbol is set just for a card account. If that account has a token contract, the symbol of
  // the wallet's record wins over the account's ticker: with no record and the ticker 'USDT', the
  // card gets 'USDT'. Without a contract it gets the native symbol.
  return (
    <ScrollView contentContainerStyle={[styles.content, { paddingBottom: isIos ? 0 : bottom + 16 }]}>
      <Animated.View entering={FadeInUp} exiting={FadeOutDown}>
        <AddressCard
          ref={card}
          receiving={receiving}
          icon={icon || jetton?.icon}
          onlySymbol={cardAccount && (token || NATIVE_DISPLAY_SYMBOL)}
        />
      </Animated.View>
      <Animated.View entering={FadeInUp} exiting={FadeOutDown} style={styles.buttons}>
        {isLedger && owner ? <VerifyButton owner={owner} /> : null}
        <RoundButton
          title={t('receive.share.button')}
          display="text"
          icon={<Icon name="share" color={theme.accent} />}
          action={() => shareAddress(link, card.current, toaster)}
        />
        <View style={styles.fill} />
        <RoundButton title={t('receive.fromExchange')} onPress={navigateToExchanges} />
        <RoundButton title={t('receive.fromAnotherWallet')} display="secondary" onPress={navigation.navigateSwap} />
      </Animated.View>
    </ScrollView>
  );
}

/**
 * Being separate, it calls useLedgerTransport only while the button is shown, not for accounts
 * without a Ledger.
 */
function VerifyButton({ owner }: { owner: Address }) {
  const theme = useTheme();
  const ledger = useLedgerTransport();
  const network = useNetwork();
  const toaster = useToaster();
  return (
    <RoundButton
      title={t('hardwareWallet.verifyAddress.action')}
      display="text"
      icon={<Icon name="shield" color={theme.accent} />}
      action={() => verifyLedger(owner, ledger, network, toaster)}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1 },
  buttons: { flexGrow: 1, gap: 8, paddingHorizontal: 16 },
});
