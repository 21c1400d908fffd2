import { avatarHash } from './avatarHash';

/** Wallet settings store the index, so the order stays. */
export const avatarColors = [
  '#C07DF4',
  '#6DC2FF',
  '#A6A6A6',
  '#FAE140',
  '#43CAA2',
  '#FF76A8',
  '#4886FF',
  '#FFA766',
] as const;

/** Behind a wallet's picture: the colour that the user chose, else one that belongs to the friendly address for ever. */
export const avatarColor = (address: string, chosen?: number | null) =>
  avatarColors[chosen ?? avatarHash(address, avatarColors.length)];
