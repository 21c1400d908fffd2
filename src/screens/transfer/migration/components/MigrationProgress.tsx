/*
 * Carries one account's migration from the request for keys to the closing of the screen. Mounting
 * starts the run, `migrate` reports its steps into the state that the status text is made from,
 * and its setbacks are announced together once it has ended. Unmounting aborts the signal that
 * `migrate` and the run itself look at. Without keys nothing is moved and the screen just closes.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getAppState, type WalletAccount } from '@/core/appState/appState';
import { realClock } from '@/core/calls/backoff';
import { captureError } from '@/core/log';
import { type Network, useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { agree } from '@/security/lock/agreement';
import { queryClient } from '@/sync/cache/queryClient';
import { tonClient } from '@/sync/chain/clients';
import { oldWalletsQuery } from '@/sync/chain/oldWallets';
import { openTransfers } from '@/sync/transfers/openTransfers';
import { ellipsiseAddress, withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { AndroidToolbar } from '@/ui/components/AndroidToolbar';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { showAlert } from '@/ui/feedback/showAlert';
import { ConnectionNote } from '@/ui/feedback/WaitNote';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { announceOutcome, announceRefusedSigning } from '../../data/announceOutcome';
import { type MigrationStep, migrate, type Setback } from '../data/migrate';

/** Asks for the keys, runs the migration and closes the screen. */
export function MigrationProgress({ account }: { account: WalletAccount }) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const network = useNetwork();
  const { base } = useTypedNavigation();
  const { authenticate } = useKeysAuth();
  // Undefined until `migrate` reports its first wallet, so the general text covers the time in
  // which keys are asked for.
  const [step, onStep] = useState<MigrationStep>();

  // An effect event sees the current props and network without being a dependency, so a new render
  // can't start the migration again.
  const run = useEffectEvent(async (signal: AbortSignal) => {
    // One agreement covers both the request for keys and all the transfers. `migrate` gives up the
    // remaining wallets if an error comes when it no longer holds.
    const agreement = agree();
    // Any rejection, a cancelled request included, becomes null and ends the run without a
    // message.
    const keys = await authenticate({ selectedAccount: account, cancelable: true, agreement }).catch(() => null);
    if (keys) {
      const { keyPair } = keys;
      // All accounts of the app, not just this one: an old wallet that the user has added keeps
      // its coins.
      const inUse = getAppState().addresses.map(({ address }) => address);
      const destination = account.address;
      const host = { openTransfers, client: tonClient, clock: realClock };
      const setbacks = await migrate({ keyPair, agreement, destination, inUse, network, onStep, signal }, host);
      // The list is the service's: no block says that it has changed.
      queryClient.invalidateQueries({ queryKey: oldWalletsQuery(account).queryKey });
      // Announced even if the user has left by now, since transfers that were posted go on
      // regardless.
      setbacks.forEach(announce);
    }
    // An aborted signal means that the screen is gone already, so there is nothing left to close.
    if (!signal.aborted) closeWhenOnTop(base);
  });
  // The empty list ties one run to one mount. Running again on a change would ask for the keys
  // anew beside a migration under way.
  useEffect(() => {
    const leaving = new AbortController();
    run(leaving.signal);
    return () => leaving.abort();
  }, []);

  return (
    <View style={[styles.fill, { paddingTop: isIos ? 0 : top }]}>
      <AndroidToolbar />
      <View style={[styles.fill, styles.middle]}>
        <LoadingIndicator />
        <Text role="status" style={[Typography.regular17_24, styles.status, { color: theme.textPrimary }]}>
          {statusText(step, network)}
        </Text>
        <ConnectionNote />
      </View>
    </View>
  );
}

/**
 * The step's type is part of the text's key, `migrate.check` or `migrate.transfer`, so a new type
 * needs a text of its own.
 */
function statusText(step: MigrationStep | undefined, { isTestnet }: Network): string {
  if (!step) return t('migrate.inProgress');
  const address = withFirmHyphens(ellipsiseAddress(step.address.toString({ testOnly: isTestnet })));
  return t(`migrate.${step.type}`, { address });
}

/**
 * An error that `announceRefusedSigning` takes care of is neither captured nor shown a second
 * time. The rest share one general alert.
 */
function announce(setback: Setback): void {
  if (!(setback instanceof Error)) announceOutcome(setback.outcome, setback.transfer);
  else if (!announceRefusedSigning(setback)) {
    captureError(setback, 'migration');
    showAlert(t('migrate.failed'));
  }
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  middle: { alignItems: 'center', justifyContent: 'center', gap: 16, paddingHorizontal: 32, paddingBottom: 56 },
  // Room for two lines, so that the picture stays where it is.
  status: { minHeight: 48, ...centredText },
});
