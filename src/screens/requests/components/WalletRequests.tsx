import { Fragment, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { addressKey } from '@/sync/cache/addressKey';
import { useServerConfig } from '@/sync/config/serverConfig';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import type { Address } from '@/ton/address';
import { Press } from '@/ui/components/Press';
import { TapShield } from '@/ui/components/TapShield';
import { OnHome } from '@/ui/sections/OnHome';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useWalletRequestsWatcher } from '../data/useWalletRequestsWatcher';
import { awaitsAnswerOf } from '../data/walletRequest';
import { WalletRequestItem } from './WalletRequestItem';

// Anybody can ask, any number of times, and the wallet's money stands below the cards.
const SHOWN_AT_FIRST = 3;
const SHOWN_MORE = 10;

/** Home's block of the questions that wait for the wallet's answer, oldest first. */
export function WalletRequests({ address }: { address: Address }) {
  const theme = useTheme();
  const isBlocked = useIsBlocked();
  const waiting = useWalletRequestsWatcher(address).filter(
    (request) => awaitsAnswerOf(address, request) && !isBlocked(request.requestor),
  );
  const [limit, setLimit] = useState(SHOWN_AT_FIRST);
  if (limit > SHOWN_AT_FIRST && waiting.length <= SHOWN_AT_FIRST) setLimit(SHOWN_AT_FIRST);

  return (
    // Another wallet's don't leave one by one.
    <OnHome key={`${address}`}>
      {waiting.slice(0, limit).map((request, place) => (
        <Fragment key={request.requestId}>
          <WalletRequestItem request={request} address={address} />
          {/* Half of it passes while the one before fades, and this one moves up. */}
          {/* biome-ignore lint/suspicious/noArrayIndexKey: it rises again when the card moves to where another was */}
          <TapShield key={place} ms={1000} />
        </Fragment>
      ))}
      {waiting.length > limit ? (
        <Press role="button" onPress={() => setLimit(limit + SHOWN_MORE)} style={styles.more}>
          <Text style={[Typography.medium15_20, { color: theme.accent }]}>
            {t('common.showMore')} ({waiting.length - limit})
          </Text>
        </Press>
      ) : null}
    </OnHome>
  );
}

/** Whether an address is on the user's deny list or the service's list of spam. */
function useIsBlocked(): (address: string) => boolean {
  const network = useNetwork();
  const { isDenyAddress } = useAddressBookContext();
  const spam = useServerConfig().data?.wallets.spam;
  return (address) => isDenyAddress(address) || !!spam?.includes(addressKey(address, network));
}

const styles = StyleSheet.create({ more: { alignSelf: 'center' } });
