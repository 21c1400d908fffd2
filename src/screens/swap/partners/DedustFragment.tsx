/*
 * Shows the DeDust swap page in a web view that is bridged to the wallet, after the user has
 * accepted the terms. DedustScreen holds back the page until there is consent and a page context,
 * then hands the finished address to SwapPage. SwapPage derives the navigation guard and the
 * bridge engine from that one address, and the bridge script from the current account.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTrackScreen } from '@/core/analytics/useTrack';
import { getCurrentAddress } from '@/core/appState/appState';
import { domainOf } from '@/core/links/domains';
import { logos } from '@/core/money/logos';
import { useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import type { PageViewHandle } from '@/platform/pageView/types';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { DAppWebView } from '../../webview/components/DAppWebView';
import { useNavigationGuard } from '../../webview/data/navigationGuard';
import { servicePageAddress } from '../../webview/data/pageAddress';
import { usePageContext } from '../../webview/data/usePageContext';
import { useQuillonBridgeSource } from '../../webview/data/useQuillonBridgeSource';
import { useQuillonBridgeEngine } from '../../webview/engine/useEngines';
import { ConfirmLegal } from '../components/ConfirmLegal';
import { useConsent } from '../data/useConsent';
import { SwapSkeleton } from './components/SwapSkeleton';

const PARTNER = 'DeDust.io';

/** The partner's swap page, which knows the wallet and may ask it to pay. */
export const DedustFragment = fragment(DedustScreen);

function DedustScreen() {
  const { isTestnet } = useNetwork();
  const { goBack } = useTypedNavigation();
  const context = usePageContext();
  // The same key goes to ConfirmLegal as skipKey below; change both together.
  const [hasConsent, giveConsent] = useConsent('skipLegalDeDust');
  useTrackScreen('Swap', isTestnet);

  // With consent but no context yet, only the empty sheet is drawn, as the page address can't be
  // built without the context.
  return (
    <View style={styles.sheet}>
      {hasConsent ? (
        context && <SwapPage uri={servicePageAddress(settings.SWAP_PAGE_URL, context)} />
      ) : (
        <>
          <SheetHeader title={t('wallet.actions.swap')} onClosePressed={goBack} />
          <ConfirmLegal
            onConfirmed={giveConsent}
            skipKey="skipLegalDeDust"
            title={t('swap.title')}
            description={t('swap.description')}
            termsAndPrivacy={t('swap.termsAndPrivacy')}
            termsUrl={`${settings.SWAP_PAGE_URL}docs/term-of-use.pdf`}
            privacyUrl={`${settings.SWAP_PAGE_URL}docs/privacy.pdf`}
            dontShowTitle={t('swap.dontShowTitle')}
            icon={logos.Img_Dedust}
          />
        </>
      )}
    </View>
  );
}

function SwapPage({ uri }: { uri: string }) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  // Read once, at the first render: the bridge keeps this account for as long as the page is
  // mounted.
  const [account] = useState(getCurrentAddress);
  const page = useRef<PageViewHandle>(null);
  // Guard and engine must get the same address as the web view's source, or they would apply to
  // another site than the one loaded.
  const guard = useNavigationGuard(uri);
  const bridge = useQuillonBridgeSource(account);
  const engine = useQuillonBridgeEngine(domainOf(uri), PARTNER, isTestnet, uri);
  // The system can end a web view's content process, which leaves a blank page, so the page is
  // then reloaded through the ref. The default safe area on iOS is the bottom inset less 8, so an
  // inset of 34 gives 26; elsewhere it is a fixed 16 at the top and 0 at the bottom.
  return (
    <DAppWebView
      ref={page}
      source={{ uri }}
      title={PARTNER}
      guard={guard}
      beforeLoadScript={bridge}
      injectionEngine={engine}
      useStatusBar
      useToaster
      useQueryAPI
      webviewDebuggingEnabled={isTestnet}
      onContentProcessDidTerminate={() => page.current?.reload()}
      loader={({ loaded }) => <SwapSkeleton theme={theme} loaded={loaded} />}
      defaultSafeArea={isIos ? { bottom: bottom - 8 } : { top: 16, bottom: 0 }}
    />
  );
}

/**
 * The hidden overflow is what clips the web view to the sheet's rounded upper corners.
 */
const styles = StyleSheet.create({
  sheet: { flex: 1, borderTopLeftRadius: 20, borderTopRightRadius: 20, overflow: 'hidden' },
});
