import { Minimizer } from '@/platform/minimizer';
import { warn } from '../log';
import { clearLastReturnStrategy } from './lastReturnStrategy';
import { linkSchemes, SupportedDomains } from './linkForms';
import { openOutside } from './openOutside';
import { parseUrl, schemeOf } from './urls';

/** Takes the user back to the web app that asked. `strategy` is "back", "none" or a link, URL-encoded or not. */
export function applyReturnStrategy(strategy: string): void {
  try {
    if (strategy === 'back') Minimizer.goBack();
    else if (strategy !== 'none') openApp(strategy);
  } catch {
    warn('Failed to open url');
  }
  clearLastReturnStrategy();
}

/** Not this one: the payment that a link asks for would come right after another, and pass for it. */
function openApp(text: string): void {
  // Decoding one that needs none would spoil the address that it may carry itself.
  const url = parseUrl(text) ?? new URL(decodeURIComponent(text));
  const isOwn = linkSchemes.includes(schemeOf(url)) || SupportedDomains.includes(url.host.toLowerCase());
  if (!isOwn) void openOutside(url.href);
}
