import { useWalletSettings } from '@/core/preferences/walletSettings';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { parseAddress } from '@/ton/address';
import { useRecipient } from '@/ui/transfer/parties';
import type { TransferTarget } from '../data/loadedTransfer';

/** What is known of a destination, with the name that says most to the user. */
export function useTarget({ address, domain }: Pick<TransferTarget, 'address' | 'domain'>) {
  const recipient = useRecipient(address);
  const [own] = useWalletSettings(address);
  const isLedger = useLedgerTransport().wallets.some((wallet) => parseAddress(wallet.address)?.equals(address));
  const defaultNameOf = useDefaultWalletName();
  const name = own.name || (isLedger ? defaultNameOf(address) : (recipient.name ?? domain));
  return { ...recipient, own, isLedger, name };
}
