import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { parseAddress } from '@/ton/address';
import { useRecipient } from '@/ui/transfer/parties';
import type { TransferTarget } from '../data/loadedTransfer';

/** What is known of a destination, with the name that says most to the user. */
export function useTarget({ address, domain }: Pick<TransferTarget, 'address' | 'domain'>) {
  const recipient = useRecipient(address);
  const [own] = useWalletSettings(address);
  const isLedger = useLedgerTransport().wallets.some((wallet) => parseAddress(wallet.address)?.equals(address));
  const name = own.name || (isLedger ? t('hardwareWallet.ledger') : (recipient.name ?? domain));
  return { ...recipient, own, isLedger, name };
}
