/*
 * Turns a landed transaction into the JSON record of the history service. `historyRecord` flattens
 * the steps with their inner ones, reads movements out of the raw bytes of System and Token
 * program instructions, and compares the holders before and after for the balance changes.
 * Movements come from the instructions and balance changes from the state, so a failed transaction
 * can have the first without the second.
 */
import { base58 } from '@scure/base';
import type { Address } from '@solana/kit';
import { SYSTEM_PROGRAM_ADDRESS } from '@solana-program/system';
import { TOKEN_PROGRAM_ADDRESS } from '@solana-program/token';
import { formatUnits } from '@/ton/coins';
import type { Holder, Landed } from './SolanaChain';
import type { Step } from './wire';

/**
 * With 6 decimals, 1500000n gives a `uiAmount` of 1.5. The number may round where an amount has
 * more digits than a double can hold; the text is there for exactness.
 */
export function uiAmounts(amount: bigint, decimals: number) {
  const uiAmountString = formatUnits(amount, decimals);
  return { uiAmount: Number(uiAmountString), uiAmountString };
}

function nativeTransfersOf({ programId, accounts, data }: Step) {
  const CREATE = 0;
  const TRANSFER = 2;
  // Four bytes of instruction number and eight of lamports make 12. Without the length check,
  // reading a shorter instruction would throw and lose the whole record.
  if (programId !== SYSTEM_PROGRAM_ADDRESS || data.length < 12 || accounts.length < 2) return [];
  if (![CREATE, TRANSFER].includes(data.readUInt32LE(0))) return [];
  return [{ fromUserAccount: accounts[0]!, toUserAccount: accounts[1]!, amount: Number(data.readBigUInt64LE(4)) }];
}

/** Where source and destination stand among the accounts, by the instruction's first byte. Minting has no source. */
const tokenMoves = new Map<number | undefined, { from?: number; to: number }>([
  [3, { from: 0, to: 1 }],
  [12, { from: 0, to: 2 }],
  [7, { to: 1 }],
  [14, { to: 1 }],
]);

function tokenTransfersOf({ programId, accounts, data }: Step, holders: Map<Address, Holder>) {
  // One byte of kind and eight of amount make 9. For example, 03 40 42 0f 00 00 00 00 00 moves
  // 1000000 units from account 0 to account 1, or 1 token at 6 decimals.
  const move = programId === TOKEN_PROGRAM_ADDRESS && data.length >= 9 && tokenMoves.get(data[0]);
  if (!move) return [];
  const fromTokenAccount = move.from === undefined ? undefined : accounts[move.from];
  const toTokenAccount = accounts[move.to];
  const [from, to] = [fromTokenAccount, toTokenAccount].map((account) => account && holders.get(account)?.token);
  // Either side will do for mint and decimals, as a transfer stays within one mint. If neither is
  // a known token account, the movement is left out.
  const token = from ?? to;
  if (!token || !toTokenAccount) return [];
  return [
    {
      fromTokenAccount: fromTokenAccount ?? '',
      toTokenAccount,
      fromUserAccount: from?.owner ?? '',
      toUserAccount: to?.owner ?? '',
      mint: token.mint,
      tokenAmount: uiAmounts(data.readBigUInt64LE(1), token.decimals).uiAmount,
      tokenStandard: 'Fungible',
    },
  ];
}

/**
 * Changes are signed: from 5 to 2 units is -3. A token account that didn't exist before counts as
 * 0, and an unchanged balance gives no entry.
 */
function changesOf(account: Address, before: Holder, { lamports, token }: Holder) {
  const change = (token?.amount ?? 0n) - (before.token?.amount ?? 0n);
  const tokenChange = token && {
    userAccount: token.owner,
    tokenAccount: account,
    mint: token.mint,
    rawTokenAmount: { amount: Number(change), decimals: token.decimals, ...uiAmounts(change, token.decimals) },
  };
  return {
    account,
    nativeBalanceChange: Number(lamports - before.lamports),
    tokenBalanceChanges: tokenChange && change ? [tokenChange] : [],
  };
}

const written = ({ programId, accounts, data }: Step) => ({ programId, accounts, data: base58.encode(data) });

/** A transaction as the service's history tells it. A failed one lists the movements that it meant to make. */
export function historyRecord({ signature, slot, time, fee, err, steps, before, after }: Landed) {
  // Inner steps follow right after the step that caused them, so movements keep their order of
  // execution.
  const all = steps.flatMap((step) => [step, ...step.inner]);
  const nativeTransfers = all.flatMap(nativeTransfersOf);
  const tokenTransfers = all.flatMap((step) => tokenTransfersOf(step, after));
  const moves = tokenTransfers.length + nativeTransfers.length > 0;
  // A single movement without a source makes the whole record a `TOKEN_MINT`, even beside ordinary
  // transfers. The fee payer is the first key of `after`, so that map has to keep the
  // transaction's account order.
  return {
    description: '',
    type: tokenTransfers.some((one) => !one.fromTokenAccount) ? 'TOKEN_MINT' : moves ? 'TRANSFER' : 'UNKNOWN',
    source: tokenTransfers.length > 0 ? 'SOLANA_PROGRAM_LIBRARY' : 'SYSTEM_PROGRAM',
    fee: Number(fee),
    feePayer: [...after.keys()][0]!,
    signature,
    slot,
    timestamp: time,
    tokenTransfers,
    nativeTransfers,
    accountData: [...after].map(([account, holder]) => changesOf(account, before.get(account)!, holder)),
    transactionError: err && JSON.stringify(err),
    instructions: steps.map((step) => ({ ...written(step), innerInstructions: step.inner.map(written) })),
  };
}
