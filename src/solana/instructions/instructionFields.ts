import type { ParsedSolanaInstruction } from './parseInstructions';

/** Who acts on what, and with how much. Null where the instruction doesn't say. Amounts are in base units. */
export interface InstructionFields {
  from: string | null;
  to: string | null;
  mint: string | null;
  validAmount: bigint | null;
  /** Whether the amount is in lamports. If not, and no mint is named, it is of the token that `from` holds. */
  isNative: boolean;
  isNuvelaOp: boolean;
  limits: { onetime: bigint | null; daily: bigint | null; monthly: bigint | null } | null;
  withdrawalSeqno: string | null;
  feeAmount: string | null;
}

/** Names of accounts, of which the instruction's first counts, and of the argument that is the amount. */
interface Roles {
  from: string[];
  to: string[];
  amount?: string;
}

const otherCardRoles: Roles = { from: ['Signer', 'Owner', 'Controller'], to: ['Card', 'Root'] };

const roles = new Map<string, Roles>([
  ['systemTransfer', { from: ['from'], to: ['to'], amount: 'amount' }],
  ['createAccount', { from: ['from'], to: ['newAccount'], amount: 'lamports' }],
  ['tokenTransfer', { from: ['source'], to: ['destination'], amount: 'amount' }],
  ['instruction-12', { from: ['source'], to: ['destination'], amount: 'amount' }],
  ['createAssociatedTokenAccount', { from: ['payer'], to: ['associatedToken'] }],
  ['depositCard', { from: ['Signer'], to: ['Card Token Account'], amount: 'amount' }],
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
}: ParsedSolanaInstruction): InstructionFields {
  const values = new Map(Array.isArray(args) ? args.map(({ name, data }) => [name, data]) : Object.entries(args));
  const account = (names: string[] = []) => accounts.find((one) => names.includes(one.name))?.pubkey ?? null;
  const amount = (argument = '') => (values.has(argument) ? BigInt(values.get(argument)!) : null);

  const isNuvelaOp = program === 'Nuvela' && name !== 'unknown';
  const role = roles.get(name) ?? (isNuvelaOp ? otherCardRoles : undefined);
  return {
    from: account(role?.from),
    to: account(role?.to),
    mint: account(['Token Mint', 'mint']),
    validAmount: amount(role?.amount),
    isNative: program === 'System Program',
    isNuvelaOp,
    limits:
      name === 'updateCardLimits'
        ? { onetime: amount('newOnetime'), daily: amount('newDaily'), monthly: amount('newMonthly') }
        : null,
    withdrawalSeqno: values.get('withdrawalSeqno') ?? null,
    feeAmount: values.get('feeAmount') ?? null,
  };
}
