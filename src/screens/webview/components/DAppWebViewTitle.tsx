/*
 * Draws a round badge with the domain's first character beside the title and the domain. The title
 * is left out when it is missing or empty.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DomainText } from '@/ui/components/DomainText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** A web app's name above its domain. */
export function DAppWebViewTitle({ domain, title }: { domain: string; title?: string }) {
  const theme = useTheme();
  // Spreading the domain splits it by code points, so a first character made of two code units
  // isn't cut in half. An empty domain leaves the badge blank. Screen readers skip it, as the
  // domain follows in full.
  return (
    <View style={styles.row}>
      <View aria-hidden style={[styles.circle, { backgroundColor: theme.accent }]}>
        <Text style={[Typography.semiBold15_20, { color: theme.textUnchangeable }]}>
          {[...domain][0]?.toUpperCase()}
        </Text>
      </View>
      <View style={styles.texts}>
        {title ? (
          <Text role="heading" numberOfLines={1} style={[Typography.semiBold15_20, { color: theme.textPrimary }]}>
            {title}
          </Text>
        ) : null}
        <DomainText domain={domain} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, maxWidth: '50%', paddingHorizontal: 6 },
  circle: { width: 24, height: 24, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  texts: { flexShrink: 1, alignItems: 'center' },
});
