/*
 * Opens the Neocrypto page for buying coins, once the user has accepted its terms. NeocryptoScreen
 * picks between the testnet note, the terms and BuyPage, which builds the page address from the
 * wallet and the route's parameters.
 */
import { useEffect, useState } from 'react';
import { trackScreen } from '@/core/analytics/mixpanel';
import { getCurrentAddress } from '@/core/appState/appState';
import { logos } from '@/core/money/logos';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { ConfirmLegal } from '../components/ConfirmLegal';
import { useConsent } from '../data/useConsent';
import { MainnetOnly, PartnerForm } from './components/PartnerForm';
import { buyPageAddress } from './data/pageAddresses';

const PARTNER = 'Neocrypto';

/** Buying coins with a bank card, on the partner's page. */
export const NeocryptoFragment = fragment(NeocryptoScreen);

function NeocryptoScreen() {
  const { isTestnet } = useNetwork();
  const { goBack } = useTypedNavigation();
  // ConfirmLegal gets the same key as skipKey, so the two must stay equal.
  const [hasConsent, giveConsent] = useConsent('skip_legal_neocrypto');
  if (isTestnet) return <MainnetOnly partner={PARTNER} />;
  // A component of its own, so its tracking effect runs only once the page is really shown, not
  // while the terms are.
  if (hasConsent) return <BuyPage />;
  return (
    <>
      <SheetHeader title={PARTNER} onClosePressed={goBack} />
      <ConfirmLegal
        onConfirmed={giveConsent}
        skipKey="skip_legal_neocrypto"
        title={t('neocrypto.title')}
        description={t('neocrypto.description')}
        termsAndPrivacy={t('neocrypto.termsAndPrivacy')}
        termsUrl={`${settings.BUY_SITE_URL}/policy/term-of-use.pdf`}
        privacyUrl={`${settings.BUY_SITE_URL}/policy/privacy.pdf`}
        dontShowTitle={t('neocrypto.doNotShow')}
        icon={logos.Img_NeocryptoLogo}
      />
    </>
  );
}

function BuyPage() {
  const params = useParams<'Buy'>();
  // Keeps the wallet of the first render, so a later switch doesn't change the address under an
  // open purchase.
  const [{ address }] = useState(getCurrentAddress);
  const [bounceable] = useBounceableWalletFormat();
  // The empty dependency list reports the screen once per mount. The void drops the call's result,
  // since React would take a returned value for a cleanup function.
  useEffect(() => void trackScreen('buy', { source: 'neocrypto' }), []);
  return <PartnerForm uri={buyPageAddress(address.toString({ bounceable }), params)} title={PARTNER} />;
}
