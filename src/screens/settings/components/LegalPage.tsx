/*
 * Lays a web page of the site under a titled header. The page's address goes to `CoveredPage`
 * together with `keepWebPages`, which is asked about targets and either lets them load in place or
 * passes them to `openOutside` and refuses them here.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { openOutside } from '@/core/links/openOutside';
import { isWebUrl, parseUrl } from '@/core/links/urls';
import { settings } from '@/core/settings';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { CoveredPage } from '../../webview/components/CoveredPage';

interface LegalPageProps {
  title: string;
  /** On the maker's web site. */
  path: `/legal/${string}`;
}

/**
 * The address is a plain joining of two strings: `path` brings its own leading slash, and nothing
 * is put in between.
 */
export function LegalPage({ title, path }: LegalPageProps) {
  const { top } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  return (
    <View style={[styles.screen, { paddingTop: isIos ? 32 : top }]}>
      <ScreenHeader title={title} onClosePressed={goBack} style={styles.header} />
      <View style={styles.page}>
        <CoveredPage source={{ uri: settings.WEBSITE_URL + path }} title={title} guard={keepWebPages} />
      </View>
    </View>
  );
}

/** A mail address and the like belong to another app. */
function keepWebPages(target: string): boolean {
  const url = parseUrl(target);
  // A target that can't be parsed goes the same way as a mail address: it is handed outside and
  // answered with false.
  if (url && isWebUrl(url)) return true;
  openOutside(target);
  return false;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { marginBottom: 8 },
  page: { flex: 1 },
});
