/*
 * Shows which web app asks for a signature, in a plain form and in one with a picture. The plain
 * form relies on the order alone. The other prefers the catalogue, then the manifest, and falls
 * back to the plain form if neither yields a name, so a requester is shown in any case.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { OrderApp } from '@/navigation/params/transfer';
import { useAppData } from '@/sync/apps/useAppData';
import { useAppManifest } from '@/sync/tonconnect/appManifest';
import { useConnectApp } from '@/sync/tonconnect/connectedApps';
import { WImage } from '@/ui/components/WImage';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { RequesterDomain } from '@/ui/transfer/RequesterDomain';

/** The web app that asks, as the order names it. */
export function Requester({ app }: { app: OrderApp }) {
  return (
    <View style={styles.block}>
      <Title text={t('transfer.requestsToSign', { app: app.title })} />
      <RequesterDomain domain={app.domain} />
    </View>
  );
}

/** The same with a picture: as the catalogue or its own manifest describe it, if one of them does. */
export function RequesterWithIcon({ app }: { app: OrderApp }) {
  const theme = useTheme();
  const data = useAppData(app.url);
  // A connected app has shown its manifest already.
  const connected = useConnectApp()(app.url);
  // React needs the same hooks on each render, so for a connected app the argument changes and the
  // call stays.
  const manifest = useAppManifest(connected ? '' : app.url);
  const name = data?.title ?? manifest?.name;
  // The catalogue's picture wins. After it a connected app's own icon is used, and the fetched
  // manifest counts only for an app that isn't connected.
  const picture = data?.image?.preview256 ?? (connected ?? manifest)?.iconUrl;
  // The picture doesn't depend on the name: an app without a known name still gets its image above
  // the plain form.
  return (
    <View style={[styles.block, styles.spaced]}>
      <WImage src={picture} width={56} height={56} borderRadius={16} />
      {name === undefined ? (
        <Requester app={app} />
      ) : (
        <View style={styles.block}>
          <Title text={t('products.transactionRequest.title')} />
          <Text numberOfLines={2} style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}>
            {name}
          </Text>
          <RequesterDomain domain={app.domain} />
        </View>
      )}
    </View>
  );
}

/**
 * Shared by both forms, so the heading keeps its limit of two lines whether or not it contains an
 * app's title.
 */
function Title({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <Text numberOfLines={2} style={[Typography.semiBold17_24, styles.text, { color: theme.textPrimary }]}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  block: { maxWidth: '100%', alignItems: 'center', gap: 2 },
  spaced: { gap: 8 },
  text: { maxWidth: '100%', flexShrink: 1, ...centredText },
});
