/*
 * Plays a hardware wallet: the bytes of a command go in, and either the answer or a prompt for the
 * owner comes out. A command passes the checks of its frame and of the device's state, then goes
 * by its instruction to a short answer, to a key or proof, or to the collecting of chunks.
 * Transfers and data need a first chunk with the path, whose account and bytes wait in one shared
 * field until the last chunk. Refusals are thrown as Failure at any depth and become status words
 * in one place.
 */
import { concatBytes, utf8 } from '@/ton/bytes';
import { sign } from '@/ton/keys/sign';
import type { Person } from '../people';
import { accountAt } from './keys';
import { Reader } from './Reader';
import { readData } from './readData';
import { readProof } from './readProof';
import { readTransfer } from './readTransfer';
import type { Line, Screen, Signing } from './signing';
import { Failure, Status } from './status';

/** A command that is answered only when the owner has pressed a button. */
export interface Prompt {
  screen: Screen;
  press(approve: boolean): Uint8Array;
}

interface Command {
  instruction: number;
  p1: number;
  p2: number;
  data: Uint8Array;
}

const Instruction = { version: 3, name: 4, key: 5, transfer: 6, proof: 8, data: 9, settings: 10 } as const;
/**
 * Bit 0 of p2 marks the first chunk and bit 1 says that more follow. The first one holds only the
 * path, so it is 3, and a p2 of 1 is refused.
 */
const Chunk = { first: 3, middle: 2, last: 0 } as const;
/**
 * Two full chunks, since the length byte allows 255 bytes in each. The path isn't counted.
 */
const LONGEST_REQUEST = 510;

/**
 * The status follows the data, high byte first: 0x6985 becomes 69 85.
 */
export const withStatus = (status: number, data: Iterable<number> = []): Uint8Array =>
  Uint8Array.of(...data, status >> 8, status & 0xff);

function allow(holds: boolean, status: number): asserts holds {
  if (!holds) throw new Failure(status);
}

/** A hardware wallet with the TON app, from the bytes of a command to those of its answer. */
export class TestDevice {
  locked = false;
  appOpen = true;
  version = '2.8.1';
  blindSigning = false;

  readonly #phrase: string;
  /** The one request whose chunks are coming in. */
  #request: { instruction: number; account: Person; bytes: Uint8Array } | null = null;

  constructor(phrase: string) {
    this.#phrase = phrase;
  }

  receive(command: Uint8Array): Uint8Array | Prompt {
    try {
      const reader: Reader = new Reader(command, Status.wrongLength);
      const [kind, instruction, p1, p2, length] = reader.bytes(5);
      reader.check(length === reader.left);
      // Stands before the checks below, so a locked device or one with its app closed still names
      // itself.
      if (kind === 0xb0 && instruction === 1) return this.#openApp();
      allow(kind === 0xe0, Status.unknownClass);
      allow(!this.locked, Status.locked);
      allow(this.appOpen, Status.unknownInstruction);
      return this.#run({ instruction: instruction!, p1: p1!, p2: p2!, data: reader.bytes(reader.left) });
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      // A refused command also drops a half-received request: its next chunk gets outOfTurn, and
      // the sender must begin again.
      this.#request = null;
      return withStatus(error.status);
    }
  }

  /** With an owner who decides at once. */
  exchange(command: Uint8Array, decide: (screen: Screen) => boolean = () => true): Uint8Array {
    const answer = this.receive(command);
    return answer instanceof Uint8Array ? answer : answer.press(decide(answer.screen));
  }

  #openApp(): Uint8Array {
    // For TON 2.8.1 the answer is 01, 03 and the name, 05 and the version, 01 and 00, then 9000.
    const fields = (this.appOpen ? ['TON', this.version, '\0'] : ['BOLOS', '2.4.2', '\0']).map(utf8.encode);
    return withStatus(Status.done, [1, ...fields.flatMap((field) => [field.length, ...field])]);
  }

  #run(command: Command): Uint8Array | Prompt {
    const tell = (data: Iterable<number>) => {
      allow(command.p1 === 0 && command.p2 === 0, Status.wrongParameter);
      return withStatus(Status.done, data);
    };
    switch (command.instruction) {
      case Instruction.version:
        return tell(this.version.split('.').map(Number));
      case Instruction.name:
        return tell(utf8.encode('TON'));
      case Instruction.settings:
        return tell([this.blindSigning ? 1 : 0]);
      case Instruction.key:
      case Instruction.proof:
        return this.#keyOrProof(command);
      case Instruction.transfer:
      case Instruction.data:
        return this.#chunk(command);
      default:
        throw new Failure(Status.unknownInstruction);
    }
  }

  /** Of the address bits it knows only the test-only one: all its wallets are V4R2 in workchain 0. */
  #keyOrProof({ instruction, p1, p2, data }: Command): Uint8Array | Prompt {
    // Only the key command can do without a screen: a proof with a p1 of 0 isn't silent and fails
    // the check below.
    const isSilent = instruction === Instruction.key && p1 === 0;
    allow(isSilent ? p2 === 0 : p1 === 1 && p2 <= 1, Status.wrongParameter);
    this.#request = null;

    const reader = new Reader(data, Status.wrongLength);
    const account = accountAt(this.#phrase, reader.path());
    const { address } = account.wallet;
    const shown: Line = ['Address', address.toString({ bounceable: false, testOnly: p2 === 1 })];
    if (instruction === Instruction.proof) return askToSign(account, readProof(reader, address, shown));

    reader.end();
    const { publicKey } = account.keys;
    return isSilent ? withStatus(Status.done, publicKey) : ask({ title: 'Verify address', lines: [shown] }, publicKey);
  }

  #chunk({ instruction, p1, p2, data }: Command): Uint8Array | Prompt {
    allow(p1 === 0 && Object.values<number>(Chunk).includes(p2), Status.wrongParameter);
    allow(data.length > 0, Status.wrongLength);
    if (p2 === Chunk.first) {
      const reader = new Reader(data, Status.wrongLength);
      const path = reader.path();
      reader.end();
      this.#request = { instruction, account: accountAt(this.#phrase, path), bytes: new Uint8Array() };
      return withStatus(Status.done);
    }

    const request = this.#request;
    // Refuses a chunk with no first one or with another instruction than its first, and narrows
    // the request to non-null for the lines below.
    allow(request?.instruction === instruction, Status.outOfTurn);
    const isTransfer = instruction === Instruction.transfer;
    request.bytes = concatBytes(request.bytes, data);
    allow(request.bytes.length <= LONGEST_REQUEST, isTransfer ? Status.transferTooLong : Status.dataTooLong);
    if (p2 === Chunk.middle) return withStatus(Status.done);

    // Cleared before the bytes are read, so a repeated last chunk gets outOfTurn and not a second
    // prompt.
    this.#request = null;
    return askToSign(request.account, isTransfer ? readTransfer(request.bytes, this) : readData(request.bytes));
  }
}

const ask = (screen: Screen, data: Iterable<number>): Prompt => ({
  screen,
  press: (approve) => (approve ? withStatus(Status.done, data) : withStatus(Status.refused)),
});

/**
 * The signature is made before the owner decides; press only chooses between it and the refusal.
 * The data is 1 + 64 + 1 + 32 = 98 bytes, each part after its length.
 */
const askToSign = ({ keys }: Person, { screen, hash, message }: Signing): Prompt =>
  ask(screen, [64, ...sign(message, keys.secretKey), 32, ...hash]);
