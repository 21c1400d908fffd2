/*
 * Binds dispatchLink to the calling screen. The hook gathers navigation, toaster, loader and
 * network while rendering, and the function it returns adds the owner and passes the link on.
 */
import { currentOwner, type LinkContext } from '@/navigation/linkContext';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useGlobalLoader } from '@/ui/feedback/GlobalLoader';
import { useToaster } from '@/ui/feedback/Toasts';
import { dispatchLink } from './linkActions';
import type { ResolvedUrl } from './resolvedUrl';

/** Gives what acts on a link for the calling screen. That never rejects. */
export function useLinkNavigator(
  isTestnet: boolean,
  toastProps?: LinkContext['toastProps'],
  origin: LinkContext['origin'] = 'qr',
  isLedger = false,
): (link: ResolvedUrl) => Promise<void> {
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const loader = useGlobalLoader();
  const ofScreen = { navigation, network: { isTestnet }, isLedger, origin, toaster, toastProps, loader };
  // The owner is read when the link is acted on, not at render, so the context holds the one
  // current at that moment.
  return (link) => dispatchLink(link, { ...ofScreen, owner: currentOwner(isLedger) });
}
