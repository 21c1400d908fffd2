import { useRef, useState } from 'react';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useNetwork } from '@/core/network';
import { useSearchEngine } from '@/core/preferences/searchEngine';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useToaster } from '@/ui/feedback/Toasts';
import { openWebApp } from '../../data/openWebApp';
import { resolveChoice } from './resolveChoice';
import { useDAppIndex } from './useDAppIndex';
import { searchPageUrl, useBrowserWebSearchSuggestions } from './webSuggestions';

/** The text of the search box, what is suggested for it, and the ways to open something. */
export function useBrowserSearch(toastMargin: number) {
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const { isTestnet } = useNetwork();
  const [engine] = useSearchEngine();
  const [text, setText] = useState('');
  /** The address that is being checked. The box is locked meanwhile. */
  const [opening, setOpening] = useState<string>();
  const isBusy = useRef(false);
  const dapps = useDAppIndex()(text);
  const web = useBrowserWebSearchSuggestions(text, engine);

  const open = async (address: string, fallback?: string) => {
    if (!address || isBusy.current) return;
    isBusy.current = true;
    setOpening(address);
    const choice = await resolveChoice(address, fallback);
    isBusy.current = false;
    setOpening(undefined);
    if ('error' in choice) {
      return toaster.show({ message: t(`browser.search.${choice.error}`), type: 'error', marginBottom: toastMargin });
    }
    // Whoever has gone on to something else during the check isn't pulled back.
    if (!navigation.base.isFocused()) return;
    trackEvent(MixpanelEvent.BrowserSearch, { url: choice.url, query: text }, isTestnet);
    openWebApp(navigation, { url: choice.url, refId: 'quillon-search' });
    setText('');
  };

  return {
    text,
    setText,
    engine,
    dapps,
    web,
    opening,
    pick: (url: string) => open(url),
    submit: () => open(searchPageUrl(text, engine), (dapps[0] ?? web[0])?.url),
  };
}
