import type { ParsedSolanaInstruction } from './parseInstructions';

/** Who acts on what, and with how much. Null where the instruction doesn't say. Amounts are in base units. */
export interface InstructionFields {
  from: string | null;
  to: string | null;
  mint: string | null;
  /** Whose the token account `to` is. Undefined where only the chain can tell. */
  holder: string | null | undefined;
  validAmount: bigint | null;
  /** What of `from` is taken whole, in place of an amount. */
  takes: NonNullable<ParsedSolanaInstruction['takes']> | null;
  /** Whether the amount is in lamports. If not, and no mint is named, it is of the token that `from` holds. */
  isNative: boolean;
  isNuvelaOp: boolean;
  /** The account of the card service that it acts on. Whoever wrote the instruction may have added others to its list. */
  card: string | null;
  limits: { onetime: bigint | null; daily: bigint | null; monthly: bigint | null } | null;
  withdrawalSeqno: string | null;
  feeAmount: string | null;
}

/** Names of accounts, of which the instruction's first counts, and of the arguments that are the amount. */
interface Roles {
  from: string[];
  to: string[];
  amount?: string[];
}

const plainRoles: Roles = {
  from: ['from', 'source', 'payer'],
  to: ['to', 'newAccount', 'destination', 'associatedToken'],
  amount: ['amount', 'lamports'],
};
const otherCardRoles: Roles = { from: ['Signer', 'Owner', 'Controller'], to: ['Card', 'Root'] };

const cardRoles = new Map<string, Roles>([
  ['depositCard', { from: ['Signer'], to: ['Card Token Account'], amount: ['amount'] }],
  ['updateCardLimits', { from: ['Signer'], to: ['Card'] }],
  ['closeCard', { from: ['Signer'], to: ['Card'] }],
  ['executeWithdrawal', { from: ['Withdrawals Token Account'], to: ['Destination Token Account'] }],
  ['cancelWithdrawal', { from: ['Signer'], to: ['Card'] }],
  ['allocateWithdrawals', { from: ['Signer'], to: ['Withdrawals'] }],
  ['deleteCard', { from: ['Owner'], to: ['Card'] }],
  ['updateCardStateV2', { from: ['Controller'], to: ['Card'] }],
]);

export function instructionFields({
  program,
  name,
  accounts = [],
  args = {},
  takes,
  mint,
  holder,
}: ParsedSolanaInstruction): InstructionFields {
  const values = new Map(Array.isArray(args) ? args.map(({ name, data }) => [name, data]) : Object.entries(args));
  const account = (names: string[]) => accounts.find((one) => names.includes(one.name))?.pubkey;
  const amount = (...names: string[]) => {
    const value = names.map((one) => values.get(one)).find(Boolean);
    return value ? BigInt(value) : null;
  };

  const isNuvelaOp = program === 'Nuvela' && name !== 'unknown';
  const role = isNuvelaOp ? (cardRoles.get(name) ?? otherCardRoles) : plainRoles;
  const validAmount = amount(...(role.amount ?? []));
  return {
    from: account(role.from) ?? null,
    // A new owner needs no account in the transaction.
    to: account(role.to) || values.get('to') || null,
    mint: account(['Token Mint', 'mint']) ?? mint ?? null,
    holder,
    validAmount,
    takes: (validAmount === null && takes) || null,
    isNative: program === 'System Program' || (!!takes && takes !== 'tokens'),
    isNuvelaOp,
    // As it is called where the arguments can't be read.
    card: (isNuvelaOp && account(['Card', 'card'])) || null,
    limits:
      name === 'updateCardLimits'
        ? { onetime: amount('newOnetime'), daily: amount('newDaily'), monthly: amount('newMonthly') }
        : null,
    withdrawalSeqno: values.get('withdrawalSeqno') ?? null,
    feeAmount: values.get('feeAmount') ?? null,
  };
}
