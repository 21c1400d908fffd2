import type { ReactNode } from 'react';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useIsSpamWallet } from '@/sync/config/serverConfig';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import type { Address } from '@/ton/address';
import { AddressComponent } from '../addresses/AddressComponent';
import { addressCopiedText } from '../addresses/getAddressName';
import { Press } from '../components/Press';
import { useCopy } from '../feedback/useCopy';
import { Row } from './rows';

/** What the app and its user know of a recipient, who may be another wallet of the user. */
export function useRecipient(address: Address) {
  const { isTestnet } = useNetwork();
  const friendly = address.toString({ testOnly: isTestnet });
  const known = useKnownWallets(isTestnet).get(friendly);
  const contact = useAddressBookContext().asContact(friendly);
  const [own] = useWalletSettings(address);
  const defaultNameOf = useDefaultWalletName();
  const name = own.name || (known?.name ?? contact?.name) || defaultNameOf(address) || undefined;
  return { friendly, known, contact, own, name };
}

/** Whether the user has to be warned of a recipient. It looks through the whole history, so ask it only where that is shown. */
export function useIsSpamRecipient(address: Address): boolean {
  const friendly = address.toString({ testOnly: useNetwork().isTestnet });
  const { isDenyAddress } = useAddressBookContext();
  const isImpostor = useIsImpostor();
  // In short it reads like somebody whom the user knows: a thief's link can ask for the payment in that one's name.
  return useIsSpamWallet(friendly) || isDenyAddress(address) || isImpostor(friendly);
}

export function FromRow({ sender, isLedger }: { sender: Address; isLedger?: boolean }) {
  const { isTestnet } = useNetwork();
  const bounceable = useOwnBounceable(isLedger);
  const [{ name }] = useWalletSettings(sender);
  const defaultNameOf = useDefaultWalletName();
  return (
    <Row
      label={t('common.from')}
      value={name || defaultNameOf(sender)}
      detail={<AddressComponent address={sender} bounceable={bounceable} testOnly={isTestnet} />}
    />
  );
}

/** A press copies the address. */
export function CopiesAddress({ address, children }: { address: string; children: ReactNode }) {
  const copy = useCopy();
  return (
    <Press role="button" onPress={() => copy(address, addressCopiedText())}>
      {children}
    </Press>
  );
}
