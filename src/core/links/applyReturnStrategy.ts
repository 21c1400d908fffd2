import { Minimizer } from '@/platform/minimizer';
import { warn } from '../log';
import { clearLastReturnStrategy } from './lastReturnStrategy';
import { linkSchemes, SupportedDomains } from './linkForms';
import { openOutside } from './openOutside';
import { schemeOf } from './urls';

/** Takes the user back to the web app that asked. `strategy` is "back", "none" or a URL-encoded link. */
export function applyReturnStrategy(strategy: string): void {
  try {
    if (strategy === 'back') Minimizer.goBack();
    else if (strategy !== 'none') openApp(decodeURIComponent(strategy));
  } catch {
    warn('Failed to open url');
  }
  clearLastReturnStrategy();
}

/** Not this one: the payment that a link asks for would come right after another, and pass for it. */
function openApp(link: string): void {
  const url = new URL(link);
  const isOwn = linkSchemes.includes(schemeOf(url)) || SupportedDomains.includes(url.host.toLowerCase());
  if (!isOwn) void openOutside(link);
}
