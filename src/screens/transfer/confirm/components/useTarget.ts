import { useNetwork } from '@/core/network';
import { useAddressFormatsHistory } from '@/core/preferences/addressFormats';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { parseAddress } from '@/ton/address';
import { useRecipient } from '@/ui/transfer/parties';
import type { TransferTarget } from '../data/loadedTransfer';

/** What is known of a destination, with the name that says most to the user. */
export function useTarget({ address, domain }: Pick<TransferTarget, 'address' | 'domain'>) {
  const recipient = useRecipient(address);
  const isLedger = useLedgerTransport().wallets.some((wallet) => parseAddress(wallet.address)?.equals(address));
  return { ...recipient, isLedger, name: recipient.name ?? domain };
}

/** A destination's address, in the form in which the user knows it. */
export function useShownAddress({ address, bounceable }: TransferTarget): string {
  const { known, contact } = useRecipient(address);
  const lastForm = useAddressFormatsHistory().getAddressFormat(address);
  const testOnly = useNetwork().isTestnet;
  return address.toString({ testOnly, bounceable: (!!known && !contact) || (lastForm ?? bounceable) });
}
