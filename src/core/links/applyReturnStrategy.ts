import { Minimizer } from '@/platform/minimizer';
import { warn } from '../log';
import { clearLastReturnStrategy } from './lastReturnStrategy';
import { openOutside } from './openOutside';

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
