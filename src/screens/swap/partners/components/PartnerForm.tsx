import { type Ref, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { openOutside } from '@/core/links/openOutside';
import { isWebUrl, parseUrl } from '@/core/links/urls';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import type { PageViewHandle } from '@/platform/pageView/types';
import { CloseButton } from '@/ui/components/CloseButton';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { showAlert } from '@/ui/feedback/showAlert';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CoveredPage } from '../../../webview/components/CoveredPage';
import { useOpeningGate } from '../../../webview/data/useOpeningGate';

/** A partner's page that hears nothing of the wallet. It may lead on to any site, as a payment by card does. */
export function PartnerForm({ uri, title, ref }: { uri: string; title: string; ref?: Ref<PageViewHandle> }) {
  const { top } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  const openForPage = useOpeningGate();
  /** The first load has a cover of its own. */
  const [load, setLoad] = useState<'first' | 'next' | 'ended'>('first');

  const guard = (target: string) => {
    const url = parseUrl(target);
    if (url && isWebUrl(url)) return true;
    openForPage(() => openOutside(target));
    return false;
  };
  const askToClose = () =>
    showAlert(t('neocrypto.confirm.title'), t('neocrypto.confirm.message'), [
      { text: t('common.close'), style: 'destructive', onPress: goBack },
      { text: t('common.cancel'), style: 'cancel' },
    ]);

  return (
    <View style={[styles.fill, { marginTop: isIos ? 0 : top }]}>
      <CoveredPage
        ref={ref}
        source={{ uri }}
        title={title}
        guard={guard}
        onLoadStart={() => setLoad((before) => (before === 'first' ? before : 'next'))}
        onLoadEnd={() => setLoad('ended')}
        onFailure={() => setLoad('first')}
      />
      {load === 'next' ? (
        <View style={[styles.cover, styles.centre]}>
          <LoadingIndicator simple />
        </View>
      ) : null}
      <CloseButton onPress={askToClose} style={styles.close} />
    </View>
  );
}

/** All that a partner's screen shows on testnet. */
export function MainnetOnly({ partner }: { partner: string }) {
  const theme = useTheme();
  return (
    <View style={[styles.fill, styles.centre]}>
      <Text style={[Typography.regular15_20, { color: theme.textPrimary }]}>
        {`${partner} service availible only on mainnet`}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centre: { alignItems: 'center', justifyContent: 'center' },
  // iOS reports no end of a load that becomes a download: the page below has to stay usable.
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  close: { position: 'absolute', top: 16, right: 16 },
});
