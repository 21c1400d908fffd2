/*
 * Covers a failed page and first finds out whether the internet can be reached, since message,
 * picture and buttons depend on it. Until then it shows an indicator. If there was no connection,
 * it listens for one and reloads by itself. The parent takes this view away when loading starts
 * again, so another failure mounts a new one and the check is made afresh.
 */
import { addNetworkStateListener, getNetworkStateAsync } from 'expo-network';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { errorFace } from '@/ui/animations/errorFace';
import { HeaderRow } from '@/ui/components/HeaderRow';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { LottieAnimView } from '@/ui/components/LottieAnimView';
import { RoundButton } from '@/ui/components/RoundButton';
import { useGoBack } from '@/ui/components/useGoBack';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface WebViewErrorProps {
  /**
   * Code and description are shown when there is a connection. Offline, a plain request to check
   * it takes their place.
   */
  errorCode: number;
  errorDesc: string;
  onReload: () => void;
  /** How far the status bar reaches into the view. */
  top?: number;
  /** False below a header that leads out already. */
  hasHeader?: boolean;
}

/** Covers a page that couldn't be loaded. What failed without a connection is loaded again once there is one. */
export function WebViewErrorComponent({
  errorCode,
  errorDesc,
  onReload,
  top = 0,
  hasHeader = true,
}: WebViewErrorProps) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  // A window 639 high gets the face at 96, one of 640 gets it at 172. The value follows rotation
  // and resizing.
  const isShort = useWindowDimensions().height < 640;
  const goBack = useGoBack();
  // Undefined means not known yet, and differs from false: it shows the indicator and starts no
  // listener.
  const [isOnline, setOnline] = useState<boolean>();
  useEffect(() => {
    // A state that doesn't say whether the internet is reachable counts as offline, and so does a
    // failed query. Without the second handler the indicator would stay for good.
    getNetworkStateAsync().then(
      ({ isInternetReachable = false }) => setOnline(isInternetReachable),
      () => setOnline(false),
    );
  }, []);

  // Callers pass a new function on each render. The effect event calls the latest one without the
  // listener having to be replaced.
  const reload = useEffectEvent(onReload);
  useEffect(() => {
    // With a connection the fault lies elsewhere, so nothing is retried until the user asks.
    // Otherwise a network event could reload a page that fails for its own reasons.
    if (isOnline !== false) return;
    // Changes that still leave the internet out of reach are ignored.
    const listening = addNetworkStateListener(({ isInternetReachable }) => {
      if (isInternetReachable) reload();
    });
    // Needed when this view goes away, or a later change of network would reload a page that may
    // be fine by then.
    return () => listening.remove();
  }, [isOnline]);

  // Fills its parent with an opaque background, so the failed page doesn't show through. Reload is
  // offered in both cases, support only with a connection, as it opens a link.
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: theme.backgroundPrimary, paddingTop: top }]}>
      {hasHeader ? <HeaderRow onClosePressed={goBack} /> : null}
      {isOnline === undefined ? (
        <Animated.View entering={FadeIn} exiting={FadeOut} style={styles.middle}>
          <LoadingIndicator simple />
        </Animated.View>
      ) : (
        <>
          <ScrollView contentContainerStyle={styles.middle}>
            {isOnline ? (
              <LottieAnimView
                source={errorFace}
                autoPlay
                autoPlayIos
                style={isShort ? styles.smallFace : styles.face}
              />
            ) : (
              <Icon name="offline" size={68} color={theme.iconPrimary} />
            )}
            <Text
              role="heading"
              aria-level={2}
              style={[Typography.semiBold20_28, styles.text, { color: theme.textPrimary }]}
            >
              {isOnline
                ? t('common.errorOccurred', { error: errorDesc, code: errorCode })
                : t('common.checkInternetConnection')}
            </Text>
            <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
              {t(isOnline ? 'webView.contactSupportOrTryToReload' : 'webView.checkInternetAndReload')}
            </Text>
          </ScrollView>
          <View style={[styles.buttons, { paddingBottom: bottom + 16 }]}>
            {isOnline ? (
              <RoundButton
                title={t('webView.contactSupport')}
                display="secondary"
                onPress={() => openWithInApp(settings.SUPPORT_BOT_URL)}
              />
            ) : null}
            <RoundButton title={t('common.reload')} onPress={onReload} />
          </View>
        </>
      )}
    </View>
  );
}

/**
 * Growing lets short content sit in the middle, while long content can still scroll.
 */
const styles = StyleSheet.create({
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 16 },
  face: { width: 172, height: 172 },
  smallFace: { width: 96, height: 96 },
  text: { maxWidth: '100%', ...centredText },
  buttons: { paddingHorizontal: 16, gap: 12 },
});
