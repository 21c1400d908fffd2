import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { OrderApp } from '@/navigation/params/transfer';
import { useAppData } from '@/sync/apps/useAppData';
import { useAppManifest } from '@/sync/tonconnect/appManifest';
import { useConnectApp } from '@/sync/tonconnect/connectedApps';
import { WImage } from '@/ui/components/WImage';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** The web app that asks, as the order names it. */
export function Requester({ app }: { app: OrderApp }) {
  return (
    <View style={styles.block}>
      <Title text={t('transfer.requestsToSign', { app: app.title })} />
      <Domain text={app.domain} />
    </View>
  );
}

/** The same with a picture: as the catalogue or its own manifest describe it, if one of them does. */
export function RequesterWithIcon({ app }: { app: OrderApp }) {
  const data = useAppData(app.url);
  // A connected app has shown its manifest already.
  const connected = useConnectApp()(app.url);
  const manifest = useAppManifest(connected ? '' : app.url);
  const name = data?.title ?? manifest?.name;
  const picture = data?.image?.preview256 ?? (connected ?? manifest)?.iconUrl;
  return (
    <View style={[styles.block, styles.spaced]}>
      <WImage src={picture} width={56} height={56} borderRadius={16} />
      {name === undefined ? (
        <Requester app={app} />
      ) : (
        <View style={styles.block}>
          <Title text={t('products.transactionRequest.title')} />
          <Subtitle text={name} numberOfLines={2} />
          <Domain text={app.domain} />
        </View>
      )}
    </View>
  );
}

/** Always in sight: an app chooses its own name. */
function Domain({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <View style={styles.line}>
      <Icon name="browser" size={16} color={theme.textSecondary} />
      <Subtitle text={text} />
    </View>
  );
}

function Title({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <Text numberOfLines={2} style={[Typography.semiBold17_24, styles.text, { color: theme.textPrimary }]}>
      {text}
    </Text>
  );
}

function Subtitle({ text, numberOfLines }: { text: string; numberOfLines?: number }) {
  const theme = useTheme();
  return (
    <Text numberOfLines={numberOfLines} style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  block: { maxWidth: '100%', alignItems: 'center', gap: 2 },
  spaced: { gap: 8 },
  line: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 4 },
  text: { maxWidth: '100%', flexShrink: 1, ...centredText },
});
