/*
 * Opens the action sheet of a history row and carries out what is chosen there. `tonSheet` and
 * `jettonSheet` decide which entries a transaction gets; the shared hook supplies what they need
 * to know, such as contacts and the spam settings, shows the entries and runs the chosen one. The
 * two exported hooks differ in which of these builders they call and with what.
 */
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import { useFormatContext } from '@/sync/history/useFormatContext';
import { useAddToDenyList, useContacts } from '@/sync/parties/useContacts';
import { noteUnsent } from '@/sync/shared/useCloudValue';
import { Address } from '@/ton/address';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { share } from '@/ui/feedback/share';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import type { IconName } from '@/ui/icons/paths';
import type { Counterparty } from '../../data/counterparty';
import { sendAgain } from '../../data/sendAgain';
import { useSpamCheckContext } from '../../data/spam';
import { jettonSheet, type SheetContext, type SheetEntry, tonSheet } from '../data/sheets';

/**
 * A new action without an icon here doesn't compile.
 */
const icons: Record<SheetEntry['action'], IconName> = {
  share: 'share',
  contact: 'contact',
  spam: 'spam',
  repeat: 'reload',
};

function useSheet(owner: string, ledger: boolean) {
  const navigation = useTypedNavigation();
  const addToDenyList = useAddToDenyList();
  const spam = useSpamCheckContext();
  const contacts = useContacts();
  const { jettons } = useFormatContext(owner);

  async function run(entry: SheetEntry): Promise<unknown> {
    switch (entry.action) {
      case 'share':
        return share({ title: t(entry.title), link: entry.link });
      case 'contact':
        return navigation.navigate('Contact', { address: entry.address });
      case 'spam':
        // Declining ends here. If adding the address fails, the error goes to `noteUnsent` and not
        // to the handler that covers the other actions.
        return (await confirmAlert('spamFilter.blockConfirm')) && addToDenyList(entry.address).catch(noteUnsent);
      case 'repeat':
        return sendAgain(navigation, entry.params);
    }
  }

  // Takes a function, not ready entries, so the context is put together when the sheet is opened.
  return async (entriesIn: (context: SheetContext) => SheetEntry[]) => {
    const entries = entriesIn({ ...spam, contacts, jettons, ledger, owner: Address.parse(owner) });
    // Cancel comes after the entries: with four of them its index is 4, `entries[4]` is undefined
    // and nothing runs. Icons cover only the entries, and without a spam entry `destructiveIndex`
    // is -1.
    const chosen = await showActionSheet({
      options: [...entries.map(({ text }) => t(text)), t('common.cancel')],
      icons: entries.map(({ action }) => icons[action]),
      cancelIndex: entries.length,
      destructiveIndex: entries.findIndex(({ action }) => action === 'spam'),
    });
    const entry = entries[chosen];
    if (entry) await run(entry).catch((error) => captureError(error, 'history:sheet'));
  };
}

/** Opens the sheet of a row of the TON history. `owner` in friendly form. */
export function useTonTransactionActions(owner: string, ledger: boolean) {
  const open = useSheet(owner, ledger);
  return (tx: TonTransaction, party: Counterparty) => open((context) => tonSheet(tx, party, context));
}

interface JettonHistory {
  /** These three are friendly addresses. */
  owner: string;
  master: string;
  wallet: string;
  isVerified: boolean;
}

/** Opens the sheet of a row of a jetton's history. */
export function useJettonTransactionActions({ owner, master, wallet, isVerified }: JettonHistory, ledger: boolean) {
  const open = useSheet(owner, ledger);
  return (transfer: JettonTransfer, party: Counterparty) => {
    // The strings are parsed when a row is long pressed, not on each render.
    const jetton = { master: Address.parse(master), wallet: Address.parse(wallet), isVerified };
    return open((context) => jettonSheet(transfer, party, jetton, context));
  };
}
