/*
 * Shows a page's menu as an action sheet and carries out the choice. `menuEntries` picks what the
 * controls switch on, in the order of `icons`, and `showPageMenu` maps the chosen index back to an
 * entry.
 */
import { t } from '@/i18n/t';
import type { DAppWebViewParams } from '@/navigation/params/webview';
import type { PageViewHandle } from '@/platform/pageView/types';
import { share } from '@/ui/feedback/share';
import { showActionSheet } from '@/ui/feedback/showActionSheet';

const icons = { back: 'back', forward: 'forward', refresh: 'reload', share: 'share' } as const;
type Entry = keyof typeof icons;

export const menuEntries = (controls: DAppWebViewParams['controls']): Entry[] =>
  (Object.keys(icons) as Entry[]).filter((entry) => controls?.[entry]);

export async function showPageMenu(entries: Entry[], page: PageViewHandle | null, address: string): Promise<void> {
  const chosen = await showActionSheet({
    options: [...entries.map((entry) => t(`browser.${entry}`)), t('common.cancel')],
    icons: entries.map((entry) => icons[entry]),
    cancelIndex: entries.length,
  });
  // Cancel stands after the entries, so its index finds nothing: with back and share it is 2, and
  // `entries[2]` is undefined, which no branch takes.
  const entry = entries[chosen];
  if (entry === 'back') page?.goBack();
  else if (entry === 'forward') page?.goForward();
  else if (entry === 'refresh') page?.reload();
  else if (entry === 'share') await share({ title: t('browser.share'), link: address }).catch(() => {});
}
