export interface ContactParams {
  /** Friendly address. */
  address: string;
}

export interface ContactNewParams {
  address?: string;
}

export interface AddressBookParams {
  /** Friendly address of the sending account. */
  account: string;
  solanaAddress?: string;
  /** Hears the choice once, after the picker has closed. */
  onSelected: (item: unknown) => void;
}

export interface AvatarPickerParams {
  callback: (picture: number, colour: number) => void;
  hash: number;
  initColor: number;
  /** Only the colour can be chosen. */
  isLedger?: boolean;
}
