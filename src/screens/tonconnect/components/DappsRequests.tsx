/*
 * Shows the requests that wait for the selected wallet and opens the one that is pressed. The list
 * comes from the store of pending requests and is cut to a few rows, with a control for the rest.
 * Each row looks up for itself the connection the request came through and that app's manifest, so
 * a row can be drawn before the manifest is there or when the connection is not found.
 */
import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FadeInUp } from 'react-native-reanimated';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { domainOfApp, useAppManifest } from '@/sync/tonconnect/appManifest';
import { useConnectAppByClientSessionId } from '@/sync/tonconnect/connectedApps';
import type { PendingConnectRequest } from '@/tonconnect/connectRecords';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { useToaster } from '@/ui/feedback/Toasts';
import { Places } from '@/ui/sections/Places';
import { useFew } from '@/ui/sections/useFew';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { openPendingRequest } from '../data/openPendingRequest';
import { useConnectPendingRequests } from '../data/pendingRequests';
import { askedWallet } from '../data/remoteRequest';
import { DappRequestButton } from './DappRequestButton';

/** Home's block of the requests that wait for the selected wallet, the newest last. Those before them are a press away. */
export function DappsRequests() {
  const theme = useTheme();
  const wallet = useSelectedAccount()?.addressString;
  // `useFew` keeps the front of a list, so the newest must come first for the cut and last for the
  // display. With a, b, c, d in order of arrival and three rows to show, it receives d, c, b, a,
  // keeps d, c, b, and the next line turns them into b, c, d. `reverse` works in place, so the
  // copy keeps the stored list in its order.
  const [newest, more] = useFew(useConnectPendingRequests().slice().reverse());
  const requests = newest.slice().reverse();
  return (
    // Another wallet's are gone at once.
    <Places key={wallet} entering={FadeInUp} gap={24}>
      {requests.length > 0 ? (
        <View style={styles.block}>
          <Text role="heading" aria-level={2} style={[Typography.semiBold20_28, { color: theme.textPrimary }]}>
            {t('products.transactionRequest.groupTitle')}
          </Text>
          <View style={[styles.group, { backgroundColor: theme.surfaceOnBg }]}>
            <Places>
              {requests.map((request, index) => (
                // Not by position: a row would turn into another app's request under the finger.
                <Fragment key={`${request.from}/${request.id}`}>
                  <RequestRow request={request} />
                  {request.method === 'sendTransaction' && index < requests.length - 1 ? (
                    <ItemDivider marginVertical={0} />
                  ) : null}
                </Fragment>
              ))}
            </Places>
          </View>
          {more}
        </View>
      ) : null}
    </Places>
  );
}

/**
 * Takes the account from the selection and not from the request, which suits a list that holds
 * just that wallet's requests.
 */
function RequestRow({ request }: { request: PendingConnectRequest }) {
  const account = useSelectedAccount();
  const network = useNetwork();
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  // Lifts an error message above the tab bar, which would otherwise cover it.
  const marginBottom = useTabBarOverlap() + (isIos ? 24 : 16);
  // The hook returns a function for the lookup, called here at once with the sender's id.
  const app = useConnectAppByClientSessionId()(request.from)?.connectedApp;
  // A hook cannot be skipped, so it runs even when no app was found. The name then falls back to
  // the text for an unknown app.
  const manifest = useAppManifest(app?.manifestUrl ?? '');

  const showError = (message: string) => toaster.show({ message, type: 'error', marginBottom });
  const open = () => {
    // The wallet and the network are those of the moment of the press. With no account a press
    // does nothing.
    if (account) openPendingRequest(request, { wallet: askedWallet(account, network), navigation, showError });
  };
  // The name and the picture come from the manifest, but the domain comes from the stored
  // connection, so it can be shown before the manifest is there.
  return (
    <DappRequestButton
      title={t(request.method === 'signData' ? 'sign.title' : 'products.transactionRequest.title')}
      name={manifest?.name ?? t('products.transactionRequest.unknownApp')}
      image={manifest?.iconUrl}
      domain={app ? domainOfApp(app.url) : undefined}
      onPress={open}
    />
  );
}

/**
 * The clipping keeps the rows within the round corners of the group.
 */
const styles = StyleSheet.create({
  block: { gap: 12, paddingHorizontal: 16 },
  group: { borderRadius: 20, overflow: 'hidden' },
});
