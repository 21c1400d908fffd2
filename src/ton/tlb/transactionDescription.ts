/*
 * Decodes the description of a transaction into a union told apart by its type field.
 * loadDescription picks the kind from a leading tag and then calls one loader per phase, all of
 * them advancing the same slice. The order of reads is therefore the format itself, including the
 * order of properties in the returned object literals, which JavaScript evaluates from top to
 * bottom. Optional phases go through maybe, which consumes a presence bit first. The details of a
 * VM run and the action phase lie in cells of their own.
 */
import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { type CurrencyCollection, loadCurrencies } from './currency';

/** Why a transaction took place, and how each of its phases went. A phase that was left out is null. */
export type TransactionDescription =
  | ({ type: 'generic'; creditFirst: boolean; creditPhase: CreditPhase | null; bouncePhase: BouncePhase | null } & Run)
  | { type: 'storage'; storagePhase: StoragePhase }
  | ({ type: 'tick-tock'; isTock: boolean } & Run)
  | ({ type: 'split-prepare'; splitInfo: SplitMergeInfo } & Run)
  | { type: 'split-install'; splitInfo: SplitMergeInfo; prepareTransaction: Cell; installed: boolean }
  | { type: 'merge-prepare'; splitInfo: SplitMergeInfo; storagePhase: StoragePhase; aborted: boolean }
  | ({
      type: 'merge-install';
      splitInfo: SplitMergeInfo;
      /**
       * Kept as a raw cell; nothing here parses it.
       */
      prepareTransaction: Cell;
      creditPhase: CreditPhase | null;
    } & Run);

/** What all kinds share in which a contract may run. */
interface Run {
  storagePhase: StoragePhase | null;
  computePhase: ComputePhase;
  /**
   * Null when its presence bit is 0, which is independent of how the compute phase went as far as
   * the reader is concerned.
   */
  actionPhase: ActionPhase | null;
  aborted: boolean;
  destroyed: boolean;
}

export interface StoragePhase {
  storageFeesCollected: bigint;
  /**
   * Null when the field is absent, which is distinct from a stored 0n.
   */
  storageFeesDue: bigint | null;
  statusChange: StatusChange;
}

export type StatusChange = 'unchanged' | 'frozen' | 'deleted';

export interface CreditPhase {
  dueFeesCollected: bigint | null;
  credit: CurrencyCollection;
}

/**
 * Narrow on type first: a skipped run has a reason but no gas figures or exit code.
 */
export type ComputePhase =
  | { type: 'skipped'; reason: 'no-state' | 'bad-state' | 'no-gas' | 'suspended' }
  | {
      type: 'vm';
      success: boolean;
      messageStateUsed: boolean;
      accountActivated: boolean;
      gasFees: bigint;
      gasUsed: bigint;
      gasLimit: bigint;
      gasCredit: bigint | null;
      mode: number;
      /**
       * Signed 32 bits, so negative codes are possible.
       */
      exitCode: number;
      exitArg: number | null;
      vmSteps: number;
      vmInitStateHash: Uint8Array;
      vmFinalStateHash: Uint8Array;
    };

export interface ActionPhase {
  success: boolean;
  valid: boolean;
  noFunds: boolean;
  statusChange: StatusChange;
  totalForwardFees: bigint | null;
  totalActionFees: bigint | null;
  resultCode: number;
  resultArg: number | null;
  totalActions: number;
  specialActions: number;
  skippedActions: number;
  messagesCreated: number;
  actionListHash: Uint8Array;
  totalMessageSize: MessageSize;
}

export type BouncePhase =
  | { type: 'negative-funds' }
  | { type: 'no-funds'; messageSize: MessageSize; requiredForwardFees: bigint }
  | { type: 'ok'; messageSize: MessageSize; messageFees: bigint; forwardFees: bigint };

export interface MessageSize {
  cells: bigint;
  bits: bigint;
}

export interface SplitMergeInfo {
  /**
   * Six bits, like the depth below: 0 to 63.
   */
  currentShardPrefixLength: number;
  accountSplitDepth: number;
  thisAddress: Uint8Array;
  siblingAddress: Uint8Array;
}

export function loadDescription(slice: Slice): TransactionDescription {
  // The tag of tick-tock has three bits, 001, while the others have four. As four bits it would
  // show as 2 for a tick or 3 for a tock, the last bit being isTock. It is therefore peeked at and
  // handled before four bits are consumed.
  if (slice.preloadUint(3) === 1) {
    slice.skip(3);
    const isTock = slice.loadBit();
    // The storage phase has no presence bit in this kind. It must stay ahead of the spread, since
    // loadRun continues where it stops.
    return { type: 'tick-tock', isTock, storagePhase: loadStoragePhase(slice), ...loadRun(slice) };
  }

  const kind = slice.loadUint(4);
  switch (kind) {
    // Reads its fields one by one instead of using loadRun, because the bounce phase stands
    // between aborted and destroyed.
    case 0: {
      const creditFirst = slice.loadBit();
      const storagePhase = maybe(slice, loadStoragePhase);
      // creditFirst does not alter the layout: the storage phase precedes the credit phase in the
      // cell either way.
      const creditPhase = maybe(slice, loadCreditPhase);
      const computePhase = loadComputePhase(slice);
      const actionPhase = maybe(slice, loadActionPhaseRef);
      const aborted = slice.loadBit();
      const bouncePhase = maybe(slice, loadBouncePhase);
      const destroyed = slice.loadBit();
      return {
        type: 'generic',
        creditFirst,
        storagePhase,
        creditPhase,
        computePhase,
        actionPhase,
        aborted,
        bouncePhase,
        destroyed,
      };
    }
    case 1:
      return { type: 'storage', storagePhase: loadStoragePhase(slice) };
    case 4: {
      const splitInfo = loadSplitMergeInfo(slice);
      // splitInfo is read in a statement of its own, then the optional storage phase, then the
      // run. Moving the spread forward would shift the reads that follow.
      return { type: 'split-prepare', splitInfo, storagePhase: maybe(slice, loadStoragePhase), ...loadRun(slice) };
    }
    case 5:
      return {
        type: 'split-install',
        splitInfo: loadSplitMergeInfo(slice),
        prepareTransaction: slice.loadRef(),
        installed: slice.loadBit(),
      };
    case 6:
      return {
        type: 'merge-prepare',
        splitInfo: loadSplitMergeInfo(slice),
        storagePhase: loadStoragePhase(slice),
        aborted: slice.loadBit(),
      };
    case 7: {
      const splitInfo = loadSplitMergeInfo(slice);
      const prepareTransaction = slice.loadRef();
      const storagePhase = maybe(slice, loadStoragePhase);
      const creditPhase = maybe(slice, loadCreditPhase);
      return { type: 'merge-install', splitInfo, prepareTransaction, storagePhase, creditPhase, ...loadRun(slice) };
    }
    // Reached by the tags 8 to 15; 2 and 3 were taken as tick-tock above.
    default:
      throw new Error(`Unknown kind of transaction ${kind}`);
  }
}

/**
 * Reads the presence bit and calls the loader just when it is 1, so an absent value costs a single
 * bit.
 */
const maybe = <T>(slice: Slice, load: (slice: Slice) => T): T | null => (slice.loadBit() ? load(slice) : null);

/**
 * Reads the end that several kinds have in common. The storage phase is omitted from the type
 * because callers read it beforehand, in some kinds with a credit phase in between.
 */
const loadRun = (slice: Slice): Omit<Run, 'storagePhase'> => ({
  computePhase: loadComputePhase(slice),
  actionPhase: maybe(slice, loadActionPhaseRef),
  aborted: slice.loadBit(),
  destroyed: slice.loadBit(),
});

/**
 * A function of the slice, as maybe expects. Passing slice.loadCoins itself would detach the
 * method from its slice.
 */
const loadCoins = (slice: Slice): bigint => slice.loadCoins();
const loadInt32 = (slice: Slice): number => slice.loadInt(32);

/**
 * A code of one or two bits: 0 is unchanged, 10 is frozen, 11 is deleted.
 */
function loadStatusChange(slice: Slice): StatusChange {
  if (!slice.loadBit()) return 'unchanged';
  return slice.loadBit() ? 'deleted' : 'frozen';
}

const loadStoragePhase = (slice: Slice): StoragePhase => ({
  storageFeesCollected: slice.loadCoins(),
  storageFeesDue: maybe(slice, loadCoins),
  statusChange: loadStatusChange(slice),
});

const loadCreditPhase = (slice: Slice): CreditPhase => ({
  dueFeesCollected: maybe(slice, loadCoins),
  credit: loadCurrencies(slice),
});

function loadComputePhase(slice: Slice): ComputePhase {
  if (!slice.loadBit()) {
    // Two bits choose among three reasons: 00, 01 and 10. The value 11 is index 3, past the end of
    // the list, so reason is undefined and a third bit decides: 110 is suspended, 111 is refused.
    const reason = (['no-state', 'bad-state', 'no-gas'] as const)[slice.loadUint(2)];
    if (reason) return { type: 'skipped', reason };
    if (slice.loadBit()) throw new Error('Unknown reason for a skipped run');
    return { type: 'skipped', reason: 'suspended' };
  }
  // Array elements are evaluated from left to right, so the three flags come off the slice in this
  // order.
  const [success, messageStateUsed, accountActivated] = [slice.loadBit(), slice.loadBit(), slice.loadBit()];
  const gasFees = slice.loadCoins();
  // The gas fees are still in the parent; the remaining figures are in a referenced cell. Reads
  // below must use details, and the inner parameter named slice is also that cell, passed on by
  // maybe.
  const details = slice.loadRef().beginParse();
  return {
    type: 'vm',
    success,
    messageStateUsed,
    accountActivated,
    gasFees,
    gasUsed: details.loadVarUint(3),
    gasLimit: details.loadVarUint(3),
    gasCredit: maybe(details, (slice) => slice.loadVarUint(2)),
    mode: details.loadInt(8),
    exitCode: details.loadInt(32),
    exitArg: maybe(details, loadInt32),
    vmSteps: details.loadUint(32),
    vmInitStateHash: details.loadBytes(32),
    vmFinalStateHash: details.loadBytes(32),
  };
}

function loadActionPhaseRef(parent: Slice): ActionPhase {
  // The presence bit was consumed from the parent by maybe. Here the parent gives up one
  // reference, and all further reads are from the child.
  const slice = parent.loadRef().beginParse();
  return {
    success: slice.loadBit(),
    valid: slice.loadBit(),
    noFunds: slice.loadBit(),
    statusChange: loadStatusChange(slice),
    totalForwardFees: maybe(slice, loadCoins),
    totalActionFees: maybe(slice, loadCoins),
    resultCode: slice.loadInt(32),
    resultArg: maybe(slice, loadInt32),
    totalActions: slice.loadUint(16),
    specialActions: slice.loadUint(16),
    skippedActions: slice.loadUint(16),
    messagesCreated: slice.loadUint(16),
    actionListHash: slice.loadBytes(32),
    totalMessageSize: loadMessageSize(slice),
  };
}

/**
 * Another code of varying length: 1 is ok, 00 is negative funds, 01 is no funds. Negative funds
 * carry no further data.
 */
function loadBouncePhase(slice: Slice): BouncePhase {
  if (slice.loadBit()) {
    return {
      type: 'ok',
      messageSize: loadMessageSize(slice),
      messageFees: slice.loadCoins(),
      forwardFees: slice.loadCoins(),
    };
  }
  if (!slice.loadBit()) return { type: 'negative-funds' };
  return { type: 'no-funds', messageSize: loadMessageSize(slice), requiredForwardFees: slice.loadCoins() };
}

const loadMessageSize = (slice: Slice): MessageSize => ({ cells: slice.loadVarUint(3), bits: slice.loadVarUint(3) });

const loadSplitMergeInfo = (slice: Slice): SplitMergeInfo => ({
  currentShardPrefixLength: slice.loadUint(6),
  accountSplitDepth: slice.loadUint(6),
  thisAddress: slice.loadBytes(32),
  siblingAddress: slice.loadBytes(32),
});
