/*
 * Shows the Changelly widget once the user has consented, and the consent screen before that. On
 * testnet a note replaces both.
 */
import { useRef } from 'react';
import { useNetwork } from '@/core/network';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { PageViewHandle } from '@/platform/pageView/types';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { usePageBackKey } from '../../webview/data/usePageBackKey';
import { ChangellyConsent } from '../components/ChangellyConsent';
import { useConsent } from '../data/useConsent';
import { MainnetOnly, PartnerForm } from './components/PartnerForm';
import { widgetAddress } from './data/pageAddresses';

const PARTNER = 'Changelly';

/** The exchange's own widget. */
export const ChangellyFragment = fragment(ChangellyScreen);

function ChangellyScreen() {
  const { isTestnet } = useNetwork();
  const { goBack } = useTypedNavigation();
  const [hasConsent, giveConsent] = useConsent('skip_legal_changelly');
  const page = useRef<PageViewHandle>(null);
  // Back first steps through the page's own history. The ref is empty while no page is mounted, so
  // the handler then gives false, as it does at the start of the history.
  usePageBackKey(() => {
    if (!page.current?.canGoBack()) return false;
    page.current.goBack();
    return true;
  });

  // Comes before the consent check, so nobody is asked to agree to something that testnet can't
  // show.
  if (isTestnet) return <MainnetOnly partner={PARTNER} />;
  if (hasConsent) return <PartnerForm ref={page} uri={widgetAddress()} title={PARTNER} />;
  return (
    <>
      <SheetHeader title={PARTNER} onClosePressed={goBack} />
      <ChangellyConsent onConfirmed={giveConsent} />
    </>
  );
}
