/*
 * Reads elections, stakes and complaints from the elector contract at its fixed masterchain
 * address. Getters that call a contract method take the answer apart by position, with
 * `readTuples` where it is a list; `getElectionEntities` decodes the contract's stored data
 * instead. Readers and slices move on with each read, so the order of fields in the object
 * literals is the order of the data, and moving a line would assign values to the wrong fields.
 * Account ids and the keys of complaints are unsigned numbers on the stack and 32 bytes outside.
 */
import { Address } from '../address';
import { toHex } from '../bytes';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import type { Contract, ContractProvider } from '../client/provider.types';
import { loadMasterAddress, readOnly } from '../config/fields';
import { bytes, uintBig } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { TupleReader } from '../tlb/stack';

export interface PastElectionId {
  /** Unix seconds at which its validators began. */
  id: number;
  /** Unix seconds. */
  unfreezeAt: number;
  /** Seconds. */
  stakeHeld: number;
}

export interface PastElection extends PastElectionId {
  /** Nanotons. */
  totalStake: bigint;
  bonuses: bigint;
  /** By the validator's public key, as the decimal text of an unsigned number. */
  frozen: Map<string, { address: Address; weight: bigint; stake: bigint }>;
}

export interface ElectionEntities {
  /** Nanotons. */
  minStake: bigint;
  allStakes: bigint;
  /** Unix seconds. */
  endElectionsTime: number;
  startWorkTime: number;
  entities: { pubkey: Uint8Array; stake: bigint; address: Address; adnl: Uint8Array }[];
}

export interface Complaint {
  id: bigint;
  /**
   * 32 bytes, with the leading zeros that its number form lacks.
   */
  publicKey: Uint8Array;
  /** Unix seconds. */
  createdAt: number;
  severity: bigint;
  paid: bigint;
  suggestedFine: bigint;
  suggestedFinePart: bigint;
  rewardAddress: Address;
  votes: number[];
  remainingWeight: bigint;
  vsetId: bigint;
}

/** The contract that holds elections and stakes of validators. */
export class ElectorContract implements Contract {
  static create(): ElectorContract {
    return new ElectorContract();
  }

  /**
   * The same for each instance, which is why `create` takes no address.
   */
  readonly address = new Address(-1, new Uint8Array(32).fill(0x33));

  /** Nanotons that wait to be taken back. */
  async getReturnedStake(provider: ContractProvider, address: Address): Promise<bigint> {
    // The contract method gets the bare account id without its workchain, so an address from
    // elsewhere would be taken for the masterchain account with the same id.
    if (address.workChain !== -1) {
      throw new Error('Only masterchain addresses could have stake');
    }
    const { stack } = await provider.get('compute_returned_stake', [
      { type: 'int', value: BigInt(`0x${toHex(address.hash)}`) },
    ]);
    return stack.readBigNumber();
  }

  async getPastElectionsList(provider: ContractProvider): Promise<PastElectionId[]> {
    const { stack } = await provider.get('past_elections_list', []);
    // The third item of each tuple is skipped: (1, 2, 99, 3) gives id 1, `unfreezeAt` 2 and
    // `stakeHeld` 3.
    return readTuples(stack).map((item) => ({
      id: item.readNumber(),
      unfreezeAt: item.readNumber(),
      stakeHeld: item.skip().readNumber(),
    }));
  }

  async getPastElections(provider: ContractProvider): Promise<PastElection[]> {
    const { stack } = await provider.get('past_elections', []);
    // Here `stakeHeld` is the third item and the fourth is skipped, unlike in the short list; the
    // cell with the frozen stakes comes next.
    return readTuples(stack).map((item) => ({
      id: item.readNumber(),
      unfreezeAt: item.readNumber(),
      stakeHeld: item.readNumber(),
      frozen: parseFrozen(item.skip().readCell()),
      totalStake: item.readBigNumber(),
      bonuses: item.readBigNumber(),
    }));
  }

  /** The open election with its participants, or null. */
  async getElectionEntities(provider: ContractProvider): Promise<ElectionEntities | null> {
    const { state } = await provider.getState();
    // An account that is not active or has no data is an error, since null is kept for a contract
    // without an open election.
    if (state.type !== 'active' || !state.data) {
      throw new Error('Unexpected error');
    }
    // The first bit of the data tells whether a reference to the election follows. When it is 0,
    // nothing more is read.
    const election = Cell.fromBoc(state.data).beginParse().loadMaybeRef()?.beginParse();
    // The dictionary of participants stands behind the four header fields, so it has to be loaded
    // last. Its keys are the public keys, which are merged into each entry as `pubkey`.
    return election
      ? {
          startWorkTime: election.loadUint(32),
          endElectionsTime: election.loadUint(32),
          minStake: election.loadCoins(),
          allStakes: election.loadCoins(),
          entities: Array.from(Dictionary.load(election, bytes(32), participant), ([pubkey, rest]) => ({
            pubkey,
            ...rest,
          })),
        }
      : null;
  }

  async getActiveElectionId(provider: ContractProvider): Promise<number | null> {
    const { stack } = await provider.get('active_election_id', []);
    const id = stack.readNumber();
    // An id of 0 stands for no active election.
    return id > 0 ? id : null;
  }

  async getComplaints(provider: ContractProvider, electionId: number): Promise<Complaint[]> {
    const { stack } = await provider.get('list_complaints', [{ type: 'int', value: BigInt(electionId) }]);
    return readTuples(stack).map((item) => {
      const id = item.readBigNumber();
      // `status` and `complaint` are separate readers, so reads of one do not disturb the other;
      // within each, the order is fixed. The second item of the complaint, a description, is
      // skipped.
      const status = item.readTuple();
      const complaint = status.readTuple();
      return {
        id,
        publicKey: toBytes32(complaint.readBigNumber()),
        createdAt: complaint.skip().readNumber(),
        severity: complaint.readBigNumber(),
        rewardAddress: new Address(-1, toBytes32(complaint.readBigNumber())),
        paid: complaint.readBigNumber(),
        suggestedFine: complaint.readBigNumber(),
        suggestedFinePart: complaint.readBigNumber(),
        votes: status.readLispList().map((vote) => new TupleReader([vote]).readNumber()),
        vsetId: status.readBigNumber(),
        remainingWeight: status.readBigNumber(),
      };
    });
  }
}

/**
 * The 64 bits between stake and account id are passed over and have no place in the result.
 */
const participant = readOnly((slice: Slice) => ({
  stake: slice.loadCoins(),
  address: loadMasterAddress(slice.skip(64)),
  adnl: slice.loadBytes(32),
}));

/**
 * Reads the leading fields of a record; what stands behind the stake stays unread.
 */
const frozenStake = readOnly((slice: Slice) => ({
  address: loadMasterAddress(slice),
  weight: slice.loadUintBig(64),
  stake: slice.loadCoins(),
}));

/**
 * Leading zeros of a key do not show in its decimal text, so whoever needs the 32 bytes again has
 * to pad them.
 */
function parseFrozen(root: Cell): PastElection['frozen'] {
  const stakes = new Dictionary(uintBig(256), frozenStake, root);
  return new Map(Array.from(stakes, ([publicKey, stake]) => [publicKey.toString(), stake]));
}

/**
 * `readTuple` takes the next item of a stack, so each list item is wrapped as a stack of one and
 * opened from there.
 */
function readTuples(stack: TupleReader): TupleReader[] {
  return stack.readLispList().map((item) => new TupleReader([item]).readTuple());
}

/**
 * Writes the number as 256 bits and reads the same bits as bytes, which keeps leading zeros: 1
 * becomes 31 zero bytes and a 1. The value must lie between 0 and 2^256 - 1.
 */
function toBytes32(value: bigint): Uint8Array {
  return beginCell().storeUint(value, 256).endCell().beginParse().loadBytes(32);
}
