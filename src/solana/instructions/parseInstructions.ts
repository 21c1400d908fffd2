import { base64 } from '@scure/base';
import { concatBytes } from '@/ton/bytes';
import { shortenAddress } from '../address';
import { ASSOCIATED_TOKEN_PROGRAM, SYSTEM_PROGRAM, TOKEN_2022_PROGRAM, TOKEN_PROGRAM } from '../tokenAccounts';
import { instructionFields } from './instructionFields';
import { accountsIn, type IdlFields, nuvelaIdl } from './nuvelaIdl';
import { type Operation, systemOperations, tokenOperations } from './operations';
import { type InstructionArgument, readBorsh } from './readBorsh';
import { withTokenAccounts } from './withTokenAccounts';

const [ASSIGN, CREATE_AT_FUNDED] = [1, 13];
const [CHECKED_TRANSFER, TRANSFER_FEES, BATCH] = [12, 26, 255];
const RECOVER_NESTED = 2;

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
export interface ParsedSolanaInstruction extends Pick<Operation, 'action'> {
  program: 'System Program' | 'Token Program' | 'Associated Token Program' | 'Nuvela' | 'Unknown Program';
  programId: string;
  name: string;
  accounts?: (AccountMeta & { name: string })[];
  /** A list for the card program. */
  args?: Record<string, string> | InstructionArgument[];
  /** "all" where the same transaction pays into the account: nobody knows yet how much that will be. */
  takes?: Operation['takes'] | 'all';
  /** Of the tokens that it takes, where the same transaction has made their account. */
  mint?: string | null;
  /** Whose the token account is that it makes or pays, as far as the transaction says it. Null where nobody can tell. */
  holder?: string | null;
  /** Of one that isn't decoded: whose signatures it uses. It may take all that is theirs. */
  signers?: string[];
  /** What follows the discriminator of a card instruction whose arguments can't be read. */
  rawArgs?: string;
  /** Of an operation that has no name of its own. */
  data?: string;
  description?: string;
}

type Parsed = Omit<ParsedSolanaInstruction, 'programId'>;

const undecoded = ({ data }: RawInstruction, program: Parsed['program'], name: string, description: string) => ({
  program,
  name,
  data: base64.encode(data),
  description,
});

const readArguments = (data: Uint8Array, fields: IdlFields): Record<string, string> =>
  Object.fromEntries(readBorsh(data, fields).map(({ name, data }) => [name, data]));

/** `unknown` is the record of an instruction without an operation. */
function parseOperation(
  { keys }: RawInstruction,
  rest: Uint8Array,
  operation: Operation | undefined,
  unknown: Parsed,
): Parsed {
  if (!operation) return unknown;
  const { name, describe, action, takes } = operation;
  const accounts = accountsIn(operation.accounts).map(({ name, signer, writable }, index) => {
    const pubkey = keys[index]?.pubkey;
    if (pubkey === undefined) throw new Error(`The instruction lacks its account "${name}"`);
    return { name, pubkey, isSigner: signer, isWritable: writable };
  });
  const args = readArguments(rest, operation.args);
  if (!name) return { ...unknown, accounts, args, action, takes };
  const description = describe?.(
    args,
    accounts.map(({ pubkey }) => shortenAddress(pubkey)),
  );
  return { program: unknown.program, name, accounts, args, description };
}

function parseSystemInstruction(instruction: RawInstruction): Parsed {
  const { kind = '' } = readArguments(instruction.data, { kind: 'u32' });
  const name = `system-instruction-${kind}`;
  const unknown = undecoded(instruction, 'System Program', name, 'Unknown System Program instruction');
  return parseOperation(instruction, instruction.data.subarray(4), systemOperations.get(kind), unknown);
}

function parseTokenInstruction(instruction: RawInstruction): Parsed {
  const { kind = '' } = readArguments(instruction.data, { kind: 'u8' });
  const unknown = undecoded(instruction, 'Token Program', `instruction-${kind}`, 'Token Program operation');
  return parseOperation(instruction, instruction.data.subarray(1), tokenOperations.get(kind), unknown);
}

const associatedAccounts = ['payer', 'associatedToken', 'owner', 'mint', 'systemProgram', 'tokenProgram', 'rentSysvar'];

function parseAssociatedTokenInstruction(instruction: RawInstruction): Parsed {
  const program = 'Associated Token Program';
  const mint = instruction.keys[3];
  // The third kind takes tokens out of an account that belongs to another token account.
  if (!mint || instruction.data[0] === RECOVER_NESTED)
    return undecoded(instruction, program, 'unknown', 'Associated Token Program operation');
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
  [TOKEN_2022_PROGRAM, parseTokenInstruction],
  [ASSOCIATED_TOKEN_PROGRAM, parseAssociatedTokenInstruction],
]);

const parserOf = (programId: string, cardProgram: string) =>
  parsers.get(programId) ?? (programId === cardProgram ? parseNuvelaInstruction : undefined);

/** Whether the accounts of this program's instructions are shown, and so have to be known. */
export const isDecodedProgram = (programId: string, cardProgram: string): boolean =>
  parserOf(programId, cardProgram) !== undefined;

/** A batch has for each entry the number of its accounts, the length of its data, and the data. */
function entriesOf({ programId, keys, data }: RawInstruction): RawInstruction[] {
  const entries: RawInstruction[] = [];
  let [offset, account] = [1, 0];
  do {
    const [accounts = 0, length = 0] = data.subarray(offset, offset + 2);
    const entry = {
      programId,
      keys: keys.slice(account, account + accounts),
      data: data.subarray(offset + 2, offset + 2 + length),
    };
    if (entry.keys.length < accounts || entry.data.length < length) throw new Error('The batch ends too early');
    if (entry.data[0] === BATCH) throw new Error('A batch holds no other');
    entries.push(entry);
    offset += 2 + length;
    account += accounts;
  } while (offset < data.length);
  return entries;
}

/** What an instruction does, as instructions that each do one thing. */
function inSteps(instruction: RawInstruction): RawInstruction[] {
  const { programId, keys, data } = instruction;
  if (programId === SYSTEM_PROGRAM && data[0] === CREATE_AT_FUNDED) {
    // The account's SOL goes to its new owner. Without lamports to add, nobody need pay.
    const assignment = { ...instruction, data: concatBytes(Uint8Array.of(ASSIGN, 0, 0, 0), data.subarray(20)) };
    return keys.length > 1 ? [instruction, assignment] : [assignment];
  }
  if (programId !== TOKEN_PROGRAM && programId !== TOKEN_2022_PROGRAM) return [instruction];
  if (data[0] === BATCH) return entriesOf(instruction).flatMap(inSteps);
  const isTransferWithFee = data[0] === TRANSFER_FEES && data[1] === 1;
  return [
    isTransferWithFee
      ? { ...instruction, data: concatBytes(Uint8Array.of(CHECKED_TRANSFER), data.subarray(2)) }
      : instruction,
  ];
}

function parseInstruction(instruction: RawInstruction, cardProgram: string): ParsedSolanaInstruction {
  const { programId } = instruction;
  const parsed: Parsed =
    parserOf(programId, cardProgram)?.(instruction) ??
    undecoded(
      instruction,
      'Unknown Program',
      'unknown',
      `Unknown instruction for program ${shortenAddress(programId)}`,
    );
  const signers = instruction.keys.flatMap((key) => (key.isSigner ? key.pubkey : []));
  return { ...parsed, programId, ...(parsed.accounts ? {} : { signers }) };
}

/**
 * A record for each instruction: none is signed unseen. Throws if one of the System or a Token program is cut short.
 * `paysUnseen` says that some may pay into accounts that aren't known.
 */
export function parseTransactionInstructions(
  instructions: RawInstruction[],
  cardProgram: string,
  paysUnseen = false,
): ParsedSolanaInstruction[] {
  const steps = instructions.flatMap(inSteps);
  const records = steps.map((step) => parseInstruction(step, cardProgram));
  // What isn't decoded may pay into every account that it writes to.
  const written = ({ keys }: RawInstruction) => keys.flatMap((key) => (key.isWritable ? key.pubkey : []));
  const paid = records.flatMap((record, index) =>
    record.accounts ? (instructionFields(record).to ?? []) : written(steps[index]!),
  );
  return withTokenAccounts(records, steps).map((record) =>
    record.takes && (paysUnseen || paid.includes(record.accounts![0]!.pubkey)) ? { ...record, takes: 'all' } : record,
  );
}
