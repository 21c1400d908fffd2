import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';
import type { Address } from '@/ton/address';
import { AddressComponent } from '@/ui/addresses/AddressComponent';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CopiesAddress } from '@/ui/transfer/parties';
import { Rows } from '@/ui/transfer/rows';
import type { Counterparty } from '../../data/counterparty';

interface PreviewPartiesProps {
  owner: Address;
  /** Null for a batch that is on its way. */
  party: Counterparty | null;
  kind: 'in' | 'out';
  /** A further row. */
  children?: ReactNode;
}

/** The card with the sender and the recipient. */
export function PreviewParties({ owner, party, kind, children }: PreviewPartiesProps) {
  const own = useOwnParty(owner);
  const other = party && { address: party.shown };
  const [from, to] = kind === 'out' ? [own, other] : [other, own];
  return (
    <Rows>
      {from ? <PreviewFrom from={from} /> : null}
      {to ? <PreviewTo to={to} /> : null}
      {children}
    </Rows>
  );
}

/** The user's own side has a name and a short address. The other is shown whole, since a name proves nothing. */
interface PreviewParty {
  /** In the form in which it is shown and copied. */
  address: string;
  name?: string;
  /** In place of the whole address, where there is no name. */
  shown?: string;
}

function useOwnParty(owner: Address): PreviewParty {
  const { isTestnet } = useNetwork();
  const isLedger = useIsLedgerRoute();
  const bounceable = useOwnBounceable(isLedger);
  const [{ name }] = useWalletSettings(owner);
  const defaultNameOf = useDefaultWalletName();
  return {
    address: owner.toString({ testOnly: isTestnet, bounceable }),
    name: name || defaultNameOf(owner),
  };
}

export const PreviewFrom = ({ from }: { from: PreviewParty }) => <PartyRow label={t('common.from')} {...from} />;

export const PreviewTo = ({ to }: { to: PreviewParty }) => <PartyRow label={t('common.to')} {...to} />;

function PartyRow({ label, address, name, shown = address }: PreviewParty & { label: string }) {
  const theme = useTheme();
  const text = [Typography.regular17_24, { color: theme.textPrimary }];
  return (
    <CopiesAddress address={address}>
      <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{label}</Text>
      {name ? (
        <View style={styles.named}>
          <Text numberOfLines={1} style={[text, styles.shrinks]}>
            {name}
          </Text>
          <Text style={[text, { color: theme.textSecondary }]}>
            <AddressComponent address={address} />
          </Text>
        </View>
      ) : (
        <Text style={text}>{withFirmHyphens(shown)}</Text>
      )}
    </CopiesAddress>
  );
}

const styles = StyleSheet.create({
  named: { flexDirection: 'row', gap: 6 },
  shrinks: { flexShrink: 1 },
});
