import { openOutside } from '@/core/links/openOutside';
import { warn } from '@/core/log';
import { Minimizer } from '@/platform/minimizer';
import { clearLastReturnStrategy } from './lastReturnStrategy';

/** Takes the user back to the web app that asked. `strategy` is "back", "none" or a URL-encoded link. */
export function applyReturnStrategy(strategy: string): void {
  try {
    if (strategy === 'back') Minimizer.goBack();
    else if (strategy !== 'none') openOutside(decodeURIComponent(strategy));
  } catch {
    warn('Failed to open url');
  }
  clearLastReturnStrategy();
}
