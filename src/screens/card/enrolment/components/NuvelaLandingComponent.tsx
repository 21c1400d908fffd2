/*
 * Shows the landing page in a web view and carries out the sign-in that the page asks for.
 * `onEnroll` covers the page, takes the hardware or the software way by the kind of account, and
 * waits for the outcome. A failure uncovers the page again; a success leads to the web app, unless
 * the surrounding tab shows it by itself. `isBusy` ties this to the focus effect, which must not
 * lift the cover during a sign-in.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { MaestraEvent } from '@/core/analytics/marketing';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { getSearchParams } from '@/core/links/campaign';
import { useNetwork } from '@/core/network';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import type { NuvelaLandingParams } from '@/navigation/params/card';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { getReadiness } from '../../data/readiness';
import { CardWebView, walletInterfaces } from '../../pages/components/CardWebView';
import { NuvelaLoader } from '../../pages/components/NuvelaLoader';
import { landingAddress } from '../../pages/data/pageAddress';
import { usePageAddress } from '../../pages/data/usePageAddress';
import { tryEnrolment } from '../data/tryEnrolment';
import { useNuvelaEnroll, useNuvelaLedgerEnroll } from '../data/useEnroll';
import { EnrolmentOverlay } from './EnrolmentOverlay';

interface NuvelaLandingProps extends NuvelaLandingParams {
  account: ScreenAccount;
  /** A tab shows the web app in the landing's place by itself, once the wallet is ready for that. */
  isInTab?: boolean;
}

const authStyle = { paddingTop: 32 };

/** The card service's public page. When it asks, the account signs in and the web app takes its place. */
export function NuvelaLandingComponent(props: NuvelaLandingProps) {
  const { account, endpoint, onEnrollType, inviteId, invitationId, isInTab } = props;
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const leaving = useLeavingSignal();
  const url = usePageAddress(endpoint, (origin, looks) => landingAddress(origin, looks, getSearchParams()));
  const [isCovered, setCovered] = useState(false);
  const [confirming, setConfirming] = useState(false);
  // A ref changes at once, so a second request from the page is turned away even before the next
  // render. State would still hold the old value in that call.
  const isBusy = useRef(false);
  const enrolSoftware = useNuvelaEnroll({ authStyle, inviteId, invitationId });
  const enrolHardware = useNuvelaLedgerEnroll({ inviteId, invitationId, setConfirming });
  useTrackPageView(MaestraEvent.ViewCardIssuePage);

  // The set-up of the app lock may come before the web app, and the user may leave it.
  useFocusEffect(() => {
    if (!isBusy.current) setCovered(false);
  });

  const onEnroll = async (payload?: string) => {
    if (isBusy.current) return;
    // Set before the cover, so that the focus effect can't take the cover for one left behind and
    // lift it.
    isBusy.current = true;
    setCovered(true);
    const enrol = account.isLedger ? enrolHardware : enrolSoftware;
    const isEnrolled = await tryEnrolment(isTestnet, (agreement) => enrol(agreement, payload), leaving());
    isBusy.current = false;
    // The hardware way reports false only when the device fails. After a success the prompt would
    // stay up without this.
    setConfirming(false);
    if (!isEnrolled) return setCovered(false);
    // Readiness is read anew, as the sign-in has just changed what the last render knew. A tab
    // that still isn't ready goes on to navigate like any other screen.
    if (isInTab && getReadiness(account.addressString, isTestnet).forTabs) return;
    closeWhenOnTop(navigation.base, () => navigation.navigateNuvela(onEnrollType, isTestnet, account.isLedger, true));
  };

  return (
    <>
      <CardWebView
        {...walletInterfaces}
        endpoint={endpoint}
        url={url}
        followsLinks
        address={account.address}
        onEnroll={onEnroll}
        loader={(state) => <NuvelaLoader {...state} type="create" />}
      />
      <EnrolmentOverlay isShown={isCovered} confirming={confirming} />
    </>
  );
}
