import { warn } from '@/core/log';
import { isOwnPage, type PageHost } from './pageHost';
import { safelyOpenUrl } from './safelyOpenUrl';

/** The parameters by which a page's own address steers its host. */
export const QueryAPI = {
  LockScroll: 'lockScroll',
  CloseApp: 'closeApp',
  OpenEnrollment: 'openEnrollment',
  BackPolicy: 'backPolicy',
  OpenUrl: 'openUrl',
  ShowKeyboardAccessoryView: 'showKAV',
  MarkAsShown: 'markAsShown',
  Subscribed: 'subscribed',
} as const;

/** An address that can't be read gives the back policy alone. */
export interface QueryRecord {
  closeApp?: boolean;
  openUrl?: string | null;
  backPolicy: 'back' | 'close';
  openEnrollment?: boolean;
  showKAV?: boolean;
  /** Absent where the address doesn't say. */
  lockScroll?: boolean;
  markAsShown?: boolean;
  subscribed?: boolean;
}

/** Pages count on its ways: a fragment belongs to the last value, a second "?" ends the query, a link is decoded twice. */
export function extractWebViewQueryAPIParams(address: string): QueryRecord {
  try {
    const query = new URLSearchParams(address.split('?')[1]);
    const isOn = (name: string) => query.get(name) === 'true';
    const openUrl = query.get(QueryAPI.OpenUrl);
    return {
      closeApp: isOn(QueryAPI.CloseApp),
      openUrl: openUrl ? decodeURIComponent(openUrl) : null,
      backPolicy: query.get(QueryAPI.BackPolicy) === 'back' ? 'back' : 'close',
      openEnrollment: isOn(QueryAPI.OpenEnrollment),
      showKAV: isOn(QueryAPI.ShowKeyboardAccessoryView),
      lockScroll: query.get(QueryAPI.LockScroll) === 'false' ? false : isOn(QueryAPI.LockScroll) || undefined,
      markAsShown: isOn(QueryAPI.MarkAsShown),
      subscribed: isOn(QueryAPI.Subscribed),
    };
  } catch {
    warn('Failed to extract nuvela query params');
    return { backPolicy: 'close' };
  }
}

/** Does what a new address asks for. */
export function followQuery(address: string, host: PageHost): void {
  const query = extractWebViewQueryAPIParams(address);
  const { backPolicy, showKAV, lockScroll } = query;
  if (query.markAsShown || query.subscribed) host.setSubscribed();

  if (query.closeApp) host.close();
  else if (query.openEnrollment) {
    if (isOwnPage(address, host)) host.onEnroll?.();
  } else if (query.openUrl) safelyOpenUrl(query.openUrl, address, host);
  else {
    host.dispatchNavigationOptions({ type: 'setBackPolicy', backPolicy });
    if (showKAV !== undefined) host.dispatchNavigationOptions({ type: 'setShowKeyboardAccessoryView', showKAV });
    if (lockScroll !== undefined) host.dispatchNavigationOptions({ type: 'setLockScroll', lockScroll });
  }
}
