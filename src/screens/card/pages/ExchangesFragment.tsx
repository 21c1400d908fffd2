/*
 * Shows the card service's exchange page in a web view, fitted to a sheet on an iPhone and to a
 * full screen elsewhere. The route's params and the network's endpoint make the address.
 * `CardWebView` then loads it, and its loader is given the support menu, which works without the
 * page.
 */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { isIos } from '@/platform/os';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { nuvelaSupportUrl, nuvelaSupportWebUrl, supportFormUrl } from '../data/supportLinks';
import { CardWebView } from './components/CardWebView';
import { ExchangesLoader } from './components/NuvelaLoader';
import { exchangesAddress } from './data/pageAddress';
import { usePageAddress } from './data/usePageAddress';

/** The card service's page on how to deposit from an exchange, to a wallet or to a card account. */
export const ExchangesFragment = fragment(ExchangesScreen);

function ExchangesScreen() {
  const params = useParams<'Exchanges'>();
  const endpoint = nuvelaUrl(useNetwork().isTestnet);
  const url = usePageAddress(params, (target, looks) => exchangesAddress(endpoint, target, looks));
  const isDark = useTheme().style === 'dark';
  const { top, bottom } = useSafeAreaInsets();
  // An iPhone gets light in both themes. Elsewhere the screen reaches under the status bar, so the
  // bar follows the theme: light on dark, dark on light.
  useStatusBarOnFocus(isIos || isDark ? 'light' : 'dark');
  // The inset is given once for each edge. Where the view is padded at the top, the page is told a
  // plain 16; the bottom inset is passed to the page on an iPhone and is 0 elsewhere.
  return (
    // Only on an iPhone is this a sheet, which begins below the status bar.
    <View style={{ flex: 1, paddingTop: isIos ? 0 : top }}>
      <CardWebView
        endpoint={endpoint}
        url={url}
        followsLinks
        defaultSafeArea={{ top: 16, bottom: isIos ? bottom : 0 }}
        defaultNavigationOptions={{ lockScroll: false }}
        allowsBackForwardNavigationGestures
        loader={(state) => <ExchangesLoader {...state} onSupport={showSupportMenu} />}
      />
    </View>
  );
}

async function showSupportMenu(): Promise<void> {
  // Cancel must stay first, as `cancelIndex` is 0, and it has no link.
  const ways = [
    { title: t('common.cancel') },
    { title: t('settings.support.telegram'), link: nuvelaSupportUrl },
    { title: t('settings.support.form'), link: supportFormUrl },
    { title: t('settings.support.nuvela'), link: nuvelaSupportWebUrl },
  ];
  const options = ways.map(({ title }) => title);
  // The sheet answers with a position in `ways`: 2 opens the form, while 0 finds no link and opens
  // nothing. An index outside the list ends the same way, thanks to the `?.`.
  const link = ways[await showActionSheet({ title: t('settings.support.title'), options, cancelIndex: 0 })]?.link;
  if (link) await openWithInApp(link);
}
