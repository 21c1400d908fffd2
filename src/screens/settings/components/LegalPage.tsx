import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { settings } from '@/core/settings';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { WebPage } from '@/platform/WebPage';
import { ScreenHeader } from '@/ui/components/ScreenHeader';

interface LegalPageProps {
  title: string;
  /** On the maker's web site. */
  path: `/legal/${string}`;
}

export function LegalPage({ title, path }: LegalPageProps) {
  const { top } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  return (
    <View style={[styles.screen, { paddingTop: isIos ? 32 : top }]}>
      <ScreenHeader title={title} onClosePressed={goBack} style={styles.header} />
      <WebPage address={settings.WEBSITE_URL + path} title={title} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { marginBottom: 8 },
});
