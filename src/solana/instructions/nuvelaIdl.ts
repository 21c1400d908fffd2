import { nuvelaRecords, seed } from './nuvelaRecords';

type Primitive = 'u8' | 'u32' | 'u64' | 'i32' | 'i64' | 'bool' | 'pubkey';

export type IdlType =
  | Primitive
  /** With its length in front, as a u64. */
  | 'string'
  | { bytes: number }
  | { option: Primitive }
  | { defined: 'updateCardData' | 'updateCardDataV2' };

/** In the order of their bytes. */
export type IdlFields = Readonly<Record<string, IdlType>>;

export interface IdlInstruction {
  name: string;
  discriminator: readonly number[];
  accounts: readonly { name: string; writable: boolean; signer: boolean }[];
  args: IdlFields;
}

/** Reads names in order, with "w" for writable and "s" for signer after a colon. */
export const accountsIn = (text: string): IdlInstruction['accounts'] =>
  text.split(' ').map((account) => {
    const [name = '', marks = ''] = account.split(':');
    return { name, writable: marks.includes('w'), signer: marks.includes('s') };
  });

const instruction = (name: string, discriminator: number[], accounts: string, args: IdlFields): IdlInstruction => ({
  name,
  discriminator,
  accounts: accountsIn(accounts),
  args,
});

const seeds = { rootSeed: seed, cardSeed: seed };
const cardData = {
  seqno: 'u32',
  transferredA: 'u64',
  transferredB: 'u64',
  withdrawA: 'u64',
  withdrawB: 'u64',
  close: 'bool',
  timestamp: 'i64',
} as const;

/** The interface of the card service's Solana program. Its address is a build setting. */
export const nuvelaIdl = {
  ...nuvelaRecords,
  types: { updateCardData: cardData, updateCardDataV2: { ...cardData, isMultisigWithdrawalA: 'bool' } },
  instructions: [
    instruction(
      'addToWhitelist',
      [157, 211, 52, 54, 144, 81, 5, 55],
      'owner:ws tokenMint root:w recipientTokenAccount tokenProgram',
      { rootSeed: seed },
    ),
    instruction(
      'allocateWithdrawals',
      [223, 55, 64, 247, 72, 82, 44, 43],
      'signer:ws root card cardTokenAccount withdrawals:w withdrawalsTokenAccount:w tokenMint systemProgram tokenProgram associatedTokenProgram',
      seeds,
    ),
    instruction(
      'assignNewTreasureAuthority',
      [165, 2, 203, 251, 150, 203, 101, 144],
      'owner:ws treasureAuthority root:w',
      { rootSeed: seed, treasureAuthority: 'pubkey' },
    ),
    instruction(
      'cancelWithdrawal',
      [183, 104, 181, 250, 28, 128, 210, 70],
      'signer:ws root card:w cardTokenAccount:w withdrawals:w withdrawalsTokenAccount:w tokenMint tokenProgram',
      { ...seeds, withdrawalSeqno: 'u32' },
    ),
    instruction('changeController', [191, 5, 46, 10, 82, 189, 89, 219], 'owner:ws controller root:w', {
      rootSeed: seed,
      controller: 'pubkey',
    }),
    instruction('changeGracefulPeriod', [145, 4, 98, 5, 20, 246, 158, 126], 'owner:ws root:w', {
      rootSeed: seed,
      gracefulPeriod: 'i64',
    }),
    instruction(
      'closeCard',
      [142, 206, 170, 182, 227, 204, 185, 115],
      'signer:ws authority:w root treasureTokenAccount:w card:w cardTokenAccount:w tokenMint tokenProgram',
      seeds,
    ),
    instruction(
      'createRoot',
      [115, 195, 96, 208, 249, 205, 56, 27],
      'signer:ws controller supportAuthority root:w treasureAuthority treasureTokenAccount:w withdrawalController withdrawalTreasury tokenMint tokenProgram systemProgram',
      { rootSeed: seed, gracefulPeriod: 'i64' },
    ),
    instruction(
      'deleteCard',
      [199, 58, 181, 228, 23, 155, 200, 173],
      'owner:ws controller:w authority:w root card:w cardTokenAccount:w tokenMint tokenProgram',
      seeds,
    ),
    instruction(
      'depositCard',
      [221, 131, 111, 52, 236, 215, 120, 228],
      'signer:ws root tokenMint senderTokenAccount:w card:w cardTokenAccount:w tokenProgram',
      { ...seeds, amount: 'u64' },
    ),
    instruction(
      'executeWithdrawal',
      [113, 121, 203, 232, 137, 139, 248, 249],
      'withdrawalController:ws cardAuthority:s cardAuthorityTokenAccount root card cardTokenAccount withdrawals:w withdrawalsTokenAccount:w destinationTokenAccount:w withdrawalTreasury withdrawalTreasuryTokenAccount:w tokenMint tokenProgram',
      { ...seeds, withdrawalSeqno: 'u32', feeAmount: 'u64' },
    ),
    instruction(
      'fixIncorrectDeposit',
      [158, 48, 134, 50, 85, 60, 29, 32],
      'supportAuthority:ws controller:w root tokenMint cardTokenAccountFrom:w cardTokenAccountTo:w card:w tokenProgram',
      seeds,
    ),
    instruction(
      'issueCard',
      [85, 225, 118, 108, 55, 196, 187, 32],
      'controller:ws root card:w tokenMint authorityTokenAccount cardTokenAccount:w systemProgram tokenProgram',
      { ...seeds, tzOffset: 'i32' },
    ),
    instruction(
      'refund',
      [2, 96, 183, 251, 63, 208, 46, 46],
      'treasureAuthority:ws root tokenMint treasureTokenAccount:w card:w cardTokenAccount:w tokenProgram',
      { ...seeds, amount: 'u64', queryId: 'u64' },
    ),
    instruction(
      'removeFromWhitelist',
      [7, 144, 216, 239, 243, 236, 193, 235],
      'owner:ws tokenMint root:w recipientTokenAccount tokenProgram',
      { rootSeed: seed },
    ),
    instruction('resetWhitelist', [63, 65, 221, 162, 75, 79, 86, 174], 'owner:ws root', { rootSeed: seed }),
    instruction('setSupportAuthority', [180, 237, 50, 89, 95, 203, 215, 156], 'owner:ws supportAuthority root:w', {
      rootSeed: seed,
    }),
    instruction(
      'setWithdrawalConfig',
      [222, 0, 218, 19, 105, 74, 204, 211],
      'owner:ws withdrawalController withdrawalTreasury root:w systemProgram',
      { rootSeed: seed },
    ),
    instruction(
      'syncCardBalance',
      [29, 234, 106, 252, 50, 237, 78, 42],
      'signer:ws root tokenMint:w card:w cardTokenAccount tokenProgram',
      seeds,
    ),
    instruction(
      'updateCardLimits',
      [139, 136, 98, 120, 163, 16, 216, 197],
      'signer:ws root tokenMint authority card:w cardTokenAccount:w tokenProgram',
      { ...seeds, newOnetime: 'u64', newDaily: 'u64', newMonthly: 'u64', newSeqno: 'u32' },
    ),
    instruction(
      'updateCardState',
      [143, 199, 250, 162, 184, 67, 241, 82],
      'controller:ws root treasureTokenAccount:w recipientTokenAccount:w card:w cardTokenAccount:w tokenMint tokenProgram',
      { ...seeds, state: { defined: 'updateCardData' }, limitsSeqno: 'u32' },
    ),
    instruction(
      'updateCardStateV2',
      [104, 88, 177, 106, 101, 131, 218, 212],
      'controller:ws root treasureTokenAccount:w cardAuthority:w card:w cardTokenAccount:w withdrawals:w withdrawalsTokenAccount:w tokenMint tokenProgram',
      { ...seeds, state: { defined: 'updateCardDataV2' }, limitsSeqno: 'u32' },
    ),
    instruction(
      'withdrawFromTreasure',
      [223, 238, 204, 12, 224, 1, 29, 134],
      'treasureAuthority:ws root treasureTokenAccount:w recipientTokenAccount:w tokenMint tokenProgram',
      { rootSeed: seed, amount: 'u64' },
    ),
  ],
} as const;
