import { t } from '@/i18n/t';
import type { OrderApp } from '@/navigation/params/transfer';
import { useAppData } from '@/sync/apps/useAppData';
import { useAppManifest } from '@/sync/tonconnect/appManifest';
import { useConnectApp } from '@/sync/tonconnect/connectedApps';
import { Requester } from '@/ui/transfer/Requester';

/** The web app that asks, as the catalogue or its own manifest describe it, if one of them does. */
export function AppRequester({ app: { title, domain, url } }: { app: OrderApp }) {
  const data = useAppData(url);
  // A connected app has shown its manifest already.
  const connected = useConnectApp()(url);
  const manifest = useAppManifest(connected ? '' : url);
  return (
    <Requester
      title={t('products.transactionRequest.title')}
      name={data?.title ?? manifest?.name ?? title}
      image={data?.image?.preview256 ?? (connected ?? manifest)?.iconUrl}
      domain={domain}
    />
  );
}
