import type { WalletSettings } from '@/core/preferences/walletSettings';
import type { Picture } from '@/platform/picture';
import type { Address } from '@/ton/address';

export interface ContactsParams {
  /** Makes the list a picker: it hears of each contact that is pressed. The list stays open. */
  callback?: (address: Address) => void;
}

export interface ContactParams {
  /** Friendly address. */
  address: string;
}

export interface ContactNewParams {
  address?: string;
}

/** A recipient that the user can pick. */
export interface AddressSearchItem {
  /** "nuvela" is an account at the card service, "unknown" a recent recipient without a name. */
  type: 'nuvela' | 'own' | 'contact' | 'known' | 'unknown';
  /** With the form in which it is to be written. */
  addr: { address: Address; isBounceable: boolean; isTestOnly: boolean };
  title: string;
  /** What a search looks through, in lower case. */
  searchable: string;
  /** The comment that a transfer there must carry. */
  memo?: string;
  walletSettings?: WalletSettings;
  isLedger?: boolean;
  icon?: Picture;
  /** Whether it is one of the known wallets. Set when it is picked. */
  known?: boolean;
}

export interface AddressBookParams {
  /** Friendly address of the sending account. */
  account: string;
  /** Hears the choice once, after the picker has closed. */
  onSelected: (item: AddressSearchItem) => void;
}

export interface AvatarPickerParams {
  callback: (picture: number, colour: number) => void;
  hash: number;
  initColor: number;
  /** Only the colour can be chosen. */
  isLedger?: boolean;
}
