import type { TextKey } from '@/i18n/t';
import { isDepositAddress } from '@/sync/exchange/marks';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import { isPayee, type PayeeContext } from '@/sync/history/isPayee';
import type { JettonTransfer, TransactionId } from '@/sync/history/transactionRecords';
import { Address } from '@/ton/address';
import { type Counterparty, directionOf } from '../../data/counterparty';
import { jettonTransferToParams, mayRepeat, repeatTonTransaction, type SendAgainParams } from '../../data/sendAgain';
import { addressShareLink, idOfJettonTransfer, transactionShareLink } from '../../data/shareLinks';
import { isJettonTxSPAM, isTxSPAM, type SpamCheckContext } from '../../data/spam';

// What a long press on a settled row offers.

export type SheetEntry = { text: TextKey } & (
  | { action: 'share'; title: TextKey; link: string }
  | { action: 'contact' | 'spam'; address: string }
  | { action: 'repeat'; params: SendAgainParams }
);

export interface SheetContext extends SpamCheckContext, PayeeContext {
  owner: Address;
  ledger: boolean;
  /** By the address in the form in which it was saved. */
  contacts: Readonly<Record<string, unknown>>;
}

type SheetParty = Pick<Counterparty, 'friendly' | 'shown' | 'contact' | 'claim'>;

const shareEntry = (id: TransactionId, context: SheetContext): SheetEntry => ({
  text: 'txActions.txShare',
  action: 'share',
  title: 'txActions.share.transaction',
  link: transactionShareLink(context.owner, id, context),
});

interface Offer {
  /** The party in the form under which the address book is to keep them. */
  key: string;
  /** As a contact: what is sent there again isn't lost. */
  maySave: boolean;
  /** The row says so already. */
  isSpam: boolean;
  repeat: SendAgainParams | null;
}

function partyEntries(party: SheetParty, { key, maySave, isSpam, repeat }: Offer, context: SheetContext): SheetEntry[] {
  const isListed = context.spamWallets.includes(party.friendly) || context.isDenyAddress(party.friendly);
  const link = addressShareLink(party.shown, context);
  const entries: SheetEntry[] = [];
  if (party.contact) entries.push({ text: 'txActions.addressContactEdit', action: 'contact', address: key });
  else if (maySave) entries.push({ text: 'txActions.addressContact', action: 'contact', address: key });
  entries.push({ text: 'txActions.addressShare', action: 'share', title: 'txActions.share.address', link });
  if (!isSpam && !isListed) entries.push({ text: 'txActions.addressMarkSpam', action: 'spam', address: key });
  if (mayRepeat(repeat) && !context.ledger)
    entries.push({ text: 'txActions.txRepeat', action: 'repeat', params: repeat });
  return entries;
}

/** `first` if a contact is saved under it, else the address in the other form. */
const keyOf = (first: string, bounceable: boolean, { contacts, isTestnet }: SheetContext) =>
  contacts[first] ? first : Address.parse(first).toString({ testOnly: isTestnet, bounceable });

/** Somebody whom the user knows, and who hasn't sent these tokens: a spam mark would hit the innocent. */
const isBorrowed = ({ claim }: SheetParty) => claim === 'familiar';

export function tonSheet(tx: TonTransaction, party: SheetParty, context: SheetContext): SheetEntry[] {
  const share = shareEntry(tx, context);
  if (tx.isBatch || isBorrowed(party)) return [share];
  const offer = {
    key: keyOf(tx.counterparty, tx.counterparty !== party.friendly, context),
    maySave: isPayee(tx, context),
    isSpam: isTxSPAM(tx, context),
    repeat: repeatTonTransaction(tx, party.shown),
  };
  return [share, ...partyEntries(party, offer, context)];
}

export function jettonSheet(
  transfer: JettonTransfer,
  party: SheetParty,
  jetton: { master: Address; wallet: Address; isVerified: boolean },
  context: SheetContext,
): SheetEntry[] {
  const share = shareEntry(idOfJettonTransfer(transfer), context);
  if (isBorrowed(party)) return [share];
  const isIncoming = directionOf(transfer, context.owner) === 'in';
  const offer = {
    key: keyOf(party.shown, false, context),
    maySave: !isDepositAddress(party.friendly),
    isSpam: isJettonTxSPAM(transfer, { ...context, own: context.owner, isVerified: jetton.isVerified }),
    // A payload for the jetton wallet isn't repeated.
    repeat: isIncoming || transfer.custom_payload ? null : jettonTransferToParams(transfer, party.shown, jetton),
  };
  return [share, ...partyEntries(party, offer, context)];
}
