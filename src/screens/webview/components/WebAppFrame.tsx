/*
 * Lays out a connected app under a header and reports its opening and closing to analytics.
 * Mounting sends the first event and unmounting the second, so a visit lasts as long as this
 * component does. Children fill the space between the header and the bottom inset.
 */
import { type ComponentProps, type ReactNode, useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type EventProperties, MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { domainOf } from '@/core/links/domains';
import { useNetwork } from '@/core/network';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useGoBack } from '@/ui/components/useGoBack';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { DAppWebViewTitle } from './DAppWebViewTitle';

interface WebAppFrameProps {
  /**
   * Identifies the visit in both events. The site in the header may change as the user moves on;
   * this address is read at mount.
   */
  endpoint: string;
  protocol: EventProperties['app_open']['protocol'];
  /** Of the page that is shown now. */
  site: ComponentProps<typeof DAppWebViewTitle>;
  rightButton?: ReactNode;
  children: ReactNode;
}

/** The screen around a web app that the user has connected. It counts the visit, whichever way that ends. */
export function WebAppFrame({ endpoint, protocol, site, rightButton, children }: WebAppFrameProps) {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const goBack = useGoBack();

  // An effect event reads the current props without making them dependencies, so a change of
  // protocol or network doesn't end the visit and begin another.
  const beginVisit = useEffectEvent(() => {
    const visit = { url: endpoint, domain: domainOf(endpoint), protocol };
    const openedAt = Date.now();
    trackEvent(MixpanelEvent.AppOpen, visit, isTestnet);
    // Uses the values captured at the opening, so the two events match. The duration is in
    // milliseconds: opened at 1,000 and left at 61,000 gives 60,000.
    return () => void trackEvent(MixpanelEvent.AppClose, { ...visit, duration: Date.now() - openedAt }, isTestnet);
  });
  useEffect(() => beginVisit(), []);

  return (
    <View style={[styles.fill, { backgroundColor: theme.backgroundPrimary, paddingTop: top, paddingBottom: bottom }]}>
      <ScreenHeader
        titleComponent={<DAppWebViewTitle {...site} />}
        onBackPressed={goBack}
        rightButton={rightButton}
        style={styles.header}
      />
      <View style={styles.fill}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { paddingHorizontal: 16, marginBottom: 8 },
});
