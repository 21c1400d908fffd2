/*
 * Shows the app's name and version, with the build number added on a testnet, and counts quick
 * presses to open the developer tools.
 */
import { useRef } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { appName, appVersion } from '@/platform/appVersion';
import { Press } from '@/ui/components/Press';
import { Scene } from '@/ui/drawings/Scene';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

const PRESSES = 6;
/** In milliseconds. */
const PAUSE = 1000;

/** Which app this is. Six quick presses open the developer tools. */
export function VersionFooter() {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { navigate } = useTypedNavigation();
  // A ref, as counting needs no redraw.
  const presses = useRef({ count: 0, at: 0 });

  const press = () => {
    const at = performance.now();
    // Measured from the previous press, not from the first: presses at 0, 900 and 1800 ms count 1,
    // 2, 3. A gap of 1000 ms or more starts again at 1.
    const count = at - presses.current.at < PAUSE ? presses.current.count + 1 : 1;
    // The sixth press stores 0, so the next quick one counts as 1 and the tools do not open twice.
    presses.current = { count: count % PRESSES, at };
    if (count === PRESSES) navigate('DeveloperTools');
  };
  return (
    <Press role="button" onPress={press} pressedStyle={null} style={styles.footer}>
      <Scene name="quill" size={24} />
      <Text style={[Typography.medium15_20, { color: theme.textSecondary }]}>{appName}</Text>
      <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>
        {`Version ${appVersion} ${isTestnet ? `(${settings.BUILD_NUMBER})` : ''}`}
      </Text>
    </Press>
  );
}

const styles = StyleSheet.create({
  footer: { alignItems: 'center', paddingVertical: 8, gap: 2 },
});
