import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { useGlobalLoader } from '@/ui/feedback/GlobalLoader';
import { useToaster } from '@/ui/feedback/Toasts';
import { useTypedNavigation } from '../typedNavigation';
import { currentOwner, type LinkContext } from './linkContext';

type ActOnLink = (link: ResolvedUrl, context: LinkContext) => Promise<void>;

let actOnLink: ActOnLink = async () => {};

/** What acts on links knows all features, which this folder can't import. Call it once at the start. */
export function setLinkActions(given: ActOnLink): void {
  actOnLink = given;
}

/** Gives what acts on a link for the calling screen. That never rejects. */
export function useLinkNavigator(
  isTestnet: boolean,
  toastProps?: LinkContext['toastProps'],
  origin: LinkContext['origin'] = 'qr',
  isLedger = false,
): (link: ResolvedUrl, from?: Pick<LinkContext, 'page' | 'link'>) => Promise<void> {
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const loader = useGlobalLoader();
  const ofScreen = { navigation, network: { isTestnet }, isLedger, origin, toaster, toastProps, loader };
  return (link, from) => actOnLink(link, { ...ofScreen, ...from, owner: currentOwner(isLedger) });
}
