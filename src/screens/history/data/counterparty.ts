import { useAppState } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useAddressFormatsHistory, useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useWalletsSettings, type WalletSettings, type WalletsSettings } from '@/core/preferences/walletSettings';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { PreparedMessage } from '@/sync/history/prepareMessages';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import type { AddressBookContact } from '@/sync/parties/contacts';
import { type ContractInfo, useContractInfo } from '@/sync/parties/contractInfo';
import { type ForcedAvatarChoice, useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { type KnownWallet, type KnownWallets, useKnownWallets } from '@/sync/parties/knownWallets';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { Address, parseAddress } from '@/ton/address';
import { avatarColor } from '@/ui/avatars/avatarColors';

/** Who is at the other end of a transfer, as its record names them. */
export interface Party {
  address: Address;
  /**
   * Whether the address is shown bounceable, unless the user has used it in some form. Absent: by the user's setting.
   * `written` holds for all but wallets; with `ifKnown`, only once the contract is known.
   */
  form?: boolean | { written: boolean; ifKnown?: boolean };
  /** A well-known name comes before a contact's. */
  knownFirst?: boolean;
  /** Only tokens that aren't verified name the address, and they can name anybody's. */
  isClaimed?: boolean;
}

const isBounceable = (text: string) => text.includes(':') || Address.parseFriendly(text).isBounceable;

/** Of a row and its sheet, or of the preview. */
export function partyOfTransaction(transaction: TonTransaction, place: 'row' | 'preview' = 'row'): Party {
  const { counterparty, message, isOutgoing, isClaimed } = transaction;
  return {
    address: Address.parse(counterparty),
    form: isOutgoing ? { written: isBounceable(counterparty), ifKnown: place === 'row' } : undefined,
    knownFirst: !!message,
    isClaimed,
  };
}

/** Of a message in the preview of a batch. */
export const partyOfMessage = ({ target }: PreparedMessage): Party => ({
  address: target,
  form: { written: true },
  knownFirst: true,
});

export const directionOf = ({ destination, isWayOut }: JettonTransfer, owner: Address): 'in' | 'out' =>
  !isWayOut && Address.parse(destination).equals(owner) ? 'in' : 'out';

/** `isVerified` says whether the jetton is. */
export function partyOfJettonTransfer(transfer: JettonTransfer, owner: Address, isVerified: boolean): Party {
  const isIncoming = directionOf(transfer, owner) === 'in';
  const address = Address.parse(isIncoming ? transfer.source : transfer.destination);
  return { address, isClaimed: isIncoming && !isVerified };
}

/** Null for a batch. */
export function partyOfPending({ body, address, bounceable }: PendingTransaction): Party | null {
  if (body?.type === 'token') return { address: body.target, form: body.bounceable };
  return address && { address, form: bounceable };
}

/** What the device knows of people. */
export interface PartyContext {
  isTestnet: boolean;
  ownAccounts: readonly { address: Address }[];
  ledgerWallets: readonly { address: string }[];
  walletsSettings: WalletsSettings;
  /** What another wallet of the device is called until the user names it; else empty. */
  defaultNameOf: (address: Address) => string;
  knownWallets: KnownWallets;
  asContact: (address: string) => AddressBookContact | null;
  getAddressFormat: (address: Address) => boolean | undefined;
  bounceableFormat: boolean;
}

/** All that rows, sheets and previews show of a party. */
export interface Counterparty {
  address: Address;
  /** The network's bounceable form: the id of its avatar, and the key in every table. */
  friendly: string;
  /** The form in which it is shown, copied and paid again, and the address in that form. */
  bounceable: boolean;
  shown: string;
  name: string | undefined;
  contact: AddressBookContact | null;
  known: KnownWallet | undefined;
  walletSettings: WalletSettings | undefined;
  avatarColor: string | undefined;
  /** One of the device's wallets; an account of the hardware wallet. */
  isOwn: boolean;
  isLedger: boolean;
  contractInfo: ContractInfo | null;
  /** Set where only a stranger's tokens name the address. What else is known of it doesn't show, and may be "familiar". */
  claim?: 'familiar' | 'strange';
}

function formOf({ form }: Party, contractInfo: ContractInfo | null): boolean | undefined {
  if (typeof form !== 'object') return form;
  return contractInfo?.kind === 'wallet' || (form.ifKnown && !contractInfo) ? undefined : form.written;
}

function describe(party: Party, contractInfo: ContractInfo | null, context: PartyContext): Counterparty {
  const { address } = party;
  const testOnly = context.isTestnet;
  const friendly = address.toString({ testOnly });
  const isLedger = context.ledgerWallets.some((wallet) => parseAddress(wallet.address)?.equals(address));
  const bounceable =
    !isLedger && (context.getAddressFormat(address) ?? formOf(party, contractInfo) ?? context.bounceableFormat);
  const contact = context.asContact(friendly);
  const known = context.knownWallets.get(friendly);
  const walletSettings = context.walletsSettings[friendly];
  const others = party.knownFirst ? (known ?? contact) : (contact ?? known);
  return {
    address,
    friendly,
    bounceable,
    shown: address.toString({ testOnly, bounceable }),
    name: walletSettings?.name || others?.name || context.defaultNameOf(address) || undefined,
    contact,
    known,
    walletSettings,
    avatarColor: avatarColor(friendly, walletSettings?.color),
    isOwn: context.ownAccounts.some((account) => account.address.equals(address)),
    isLedger,
    contractInfo,
  };
}

const knowsNobody = {
  ownAccounts: [],
  ledgerWallets: [],
  walletsSettings: {},
  defaultNameOf: () => '',
  knownWallets: new Map(),
  asContact: () => null,
} satisfies Partial<PartyContext>;

export function describeParty(party: Party, contractInfo: ContractInfo | null, context: PartyContext): Counterparty {
  const whole = describe(party, contractInfo, context);
  if (!party.isClaimed) return whole;
  const { contact, known, walletSettings, isOwn, isLedger } = whole;
  const isFamiliar = contact || known || walletSettings || isOwn || isLedger;
  const bare = describe(party, null, { ...context, ...knowsNobody });
  return { ...bare, claim: isFamiliar ? 'familiar' : 'strange' };
}

function usePartyContext(): PartyContext {
  const { isTestnet } = useNetwork();
  const [walletsSettings] = useWalletsSettings();
  const [bounceableFormat] = useBounceableWalletFormat();
  return {
    isTestnet,
    ownAccounts: useAppState().addresses,
    ledgerWallets: useLedgerTransport().wallets,
    walletsSettings,
    defaultNameOf: useDefaultWalletName(),
    knownWallets: useKnownWallets(isTestnet),
    asContact: useAddressBookContext().asContact,
    getAddressFormat: useAddressFormatsHistory().getAddressFormat,
    bounceableFormat,
  };
}

/** Asks the service what kind of contract the party is, and doesn't wait for the answer. */
export function useCounterparty(party: Party): Counterparty;
export function useCounterparty(party: Party | null): Counterparty | null;
export function useCounterparty(party: Party | null): Counterparty | null {
  const contractInfo = useContractInfo(party?.address);
  const context = usePartyContext();
  return party && describeParty(party, contractInfo, context);
}

/** The service whose picture stands in place of the party's. */
export function usePartyService(party: Counterparty | null, isCashbackOp = false): ForcedAvatarChoice | null {
  const address = party?.claim ? undefined : party?.friendly;
  const service = useForcedAvatarType({ address, contractInfo: party?.contractInfo ?? null, isCashbackOp });
  return party?.claim ? null : service;
}
