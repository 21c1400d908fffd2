import { base64 } from '@scure/base';
import { fromNano } from '@/ton/coins';
import { shortenAddress } from '../address';
import { ASSOCIATED_TOKEN_PROGRAM, TOKEN_PROGRAM } from '../tokenAccounts';
import { type IdlFields, nuvelaIdl } from './nuvelaIdl';
import { type InstructionArgument, readBorsh } from './readBorsh';

const SYSTEM_PROGRAM = '11111111111111111111111111111111';

interface AccountMeta {
  pubkey: string;
  isSigner: boolean;
  isWritable: boolean;
}

export interface RawInstruction {
  programId: string;
  keys: AccountMeta[];
  data: Uint8Array;
}

/** What is shown of an instruction. Plain data, which may be stored: keys are in Base58 and bytes in Base64. */
export interface ParsedSolanaInstruction {
  program: 'System Program' | 'Token Program' | 'Associated Token Program' | 'Nuvela' | 'Unknown Program';
  programId: string;
  name: string;
  accounts?: (AccountMeta & { name: string })[];
  /** A list for the card program. */
  args?: Record<string, string> | InstructionArgument[];
  /** What follows the discriminator of a card instruction whose arguments can't be read. */
  rawArgs?: string;
  /** Of an operation that isn't decoded. */
  data?: string;
  description?: string;
}

type Parsed = Omit<ParsedSolanaInstruction, 'programId'>;

function readArguments<Fields extends IdlFields>(data: Uint8Array, fields: Fields) {
  const entries = readBorsh(data, fields).map(({ name, data }) => [name, data]);
  return Object.fromEntries(entries) as Record<keyof Fields & string, string>;
}

/** The account at this place, with the rights that its program demands. */
function accountAt(
  { keys }: RawInstruction,
  index: number,
  name: string,
  rights: 'signs' | 'changes' | 'pays' | 'none',
) {
  const pubkey = keys[index]?.pubkey;
  if (pubkey === undefined) throw new Error(`The instruction lacks its account "${name}"`);
  const pays = rights === 'pays';
  return { name, pubkey, isSigner: pays || rights === 'signs', isWritable: pays || rights === 'changes' };
}

const undecoded = ({ data }: RawInstruction, program: Parsed['program'], name: string, description: string) => ({
  program,
  name,
  data: base64.encode(data),
  description,
});

function parseSystemInstruction(instruction: RawInstruction): Parsed {
  const program = 'System Program';
  const { kind } = readArguments(instruction.data, { kind: 'u32' });
  const rest = instruction.data.subarray(4);
  if (kind === '2') {
    const args = readArguments(rest, { amount: 'u64' });
    const from = accountAt(instruction, 0, 'from', 'pays');
    const to = accountAt(instruction, 1, 'to', 'changes');
    const description = `Transfer ${fromNano(BigInt(args.amount))} SOL from ${shortenAddress(from.pubkey)} to ${shortenAddress(to.pubkey)}`;
    return { program, name: 'systemTransfer', accounts: [from, to], args, description };
  }
  if (kind === '0') {
    const args = readArguments(rest, { lamports: 'u64', space: 'u64', owner: 'pubkey' });
    const accounts = [accountAt(instruction, 0, 'from', 'pays'), accountAt(instruction, 1, 'newAccount', 'pays')];
    const description = `Create account with ${fromNano(BigInt(args.lamports))} SOL and ${args.space} bytes of space`;
    return { program, name: 'createAccount', accounts, args, description };
  }
  return undecoded(instruction, program, `system-instruction-${kind}`, 'Unknown System Program instruction');
}

function parseTokenInstruction(instruction: RawInstruction): Parsed {
  const program = 'Token Program';
  const { kind } = readArguments(instruction.data, { kind: 'u8' });
  const rest = instruction.data.subarray(1);
  if (kind === '3') {
    const args = readArguments(rest, { amount: 'u64' });
    const source = accountAt(instruction, 0, 'source', 'changes');
    const destination = accountAt(instruction, 1, 'destination', 'changes');
    const accounts = [source, destination, accountAt(instruction, 2, 'owner', 'signs')];
    const description = `Transfer ${args.amount} tokens from ${shortenAddress(source.pubkey)} to ${shortenAddress(destination.pubkey)}`;
    return { program, name: 'tokenTransfer', accounts, args, description };
  }
  const parsed = undecoded(instruction, program, `instruction-${kind}`, 'Token Program operation');
  if (kind !== '12') return parsed;
  // The transfer that names its mint moves as much as the plain one, so the user has to see as much of it.
  const accounts = [
    accountAt(instruction, 0, 'source', 'changes'),
    accountAt(instruction, 1, 'mint', 'none'),
    accountAt(instruction, 2, 'destination', 'changes'),
    accountAt(instruction, 3, 'owner', 'signs'),
  ];
  return { ...parsed, accounts, args: readArguments(rest, { amount: 'u64', decimals: 'u8' }) };
}

const associatedAccounts = ['payer', 'associatedToken', 'owner', 'mint', 'systemProgram', 'tokenProgram', 'rentSysvar'];

function parseAssociatedTokenInstruction(instruction: RawInstruction): Parsed {
  const program = 'Associated Token Program';
  const mint = instruction.keys[3];
  if (!mint) return undecoded(instruction, program, 'unknown', 'Associated Token Program operation');
  return {
    program,
    name: 'createAssociatedTokenAccount',
    accounts: associatedAccounts.flatMap((name, index) => {
      const meta = instruction.keys[index];
      return meta ? [{ name, ...meta }] : [];
    }),
    description: `Create associated token account for mint ${shortenAddress(mint.pubkey)}`,
  };
}

/** "cardTokenAccount" becomes "Card Token Account". */
const inWords = (name: string) => name.replace(/[A-Z]/g, ' $&').replace(/^./, (first) => first.toUpperCase());

function parseNuvelaInstruction(instruction: RawInstruction): Parsed {
  const program = 'Nuvela';
  const { data, keys } = instruction;
  const known = nuvelaIdl.instructions.find((one) => one.discriminator.every((byte, index) => data[index] === byte));
  if (!known) return undecoded(instruction, program, 'unknown', 'Unknown Nuvela instruction');
  const { name } = known;
  const rest = data.subarray(known.discriminator.length);
  const nameAt = (index: number) => known.accounts[index]?.name ?? `account_${index}`;
  try {
    const args = readBorsh(rest, known.args);
    return { program, name, args, accounts: keys.map((meta, index) => ({ name: inWords(nameAt(index)), ...meta })) };
  } catch {
    const accounts = keys.map((meta, index) => ({
      name: nameAt(index),
      ...meta,
      isWritable: meta.isWritable || !!known.accounts[index]?.writable,
    }));
    return { program, name, accounts, rawArgs: base64.encode(rest), description: `Nuvela ${name} operation` };
  }
}

const parsers = new Map([
  [SYSTEM_PROGRAM, parseSystemInstruction],
  [TOKEN_PROGRAM, parseTokenInstruction],
  [ASSOCIATED_TOKEN_PROGRAM, parseAssociatedTokenInstruction],
]);

const parserOf = (programId: string, cardProgram: string) =>
  parsers.get(programId) ?? (programId === cardProgram ? parseNuvelaInstruction : undefined);

/** Whether the accounts of this program's instructions are shown, and so have to be known. */
export const isDecodedProgram = (programId: string, cardProgram: string): boolean =>
  parserOf(programId, cardProgram) !== undefined;

function parseInstruction(instruction: RawInstruction, cardProgram: string): ParsedSolanaInstruction {
  const { programId } = instruction;
  const parsed =
    parserOf(programId, cardProgram)?.(instruction) ??
    undecoded(
      instruction,
      'Unknown Program',
      'unknown',
      `Unknown instruction for program ${shortenAddress(programId)}`,
    );
  return { ...parsed, programId };
}

/** One record for each instruction: none is signed unseen. Throws if one of the System or Token program is cut short. */
export const parseTransactionInstructions = (instructions: RawInstruction[], cardProgram: string) =>
  instructions.map((instruction) => parseInstruction(instruction, cardProgram));
