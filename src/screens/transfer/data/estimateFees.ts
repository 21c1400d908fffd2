import type { ChainConfig } from '@/sync/chain/chainConfig';
import { computeGasPrices, computeStorageFees } from '@/ton/fees';
import { forwardFee, importFee } from '@/ton/messageFees';
import { WalletContractV5 } from '@/ton/wallets/WalletContractV5';
import type { WalletState } from '@/ton/wallets/walletState';
import { type BuiltTransfer, buildTransfer, SendMode, type TransferDraft } from './buildTransfer';

/** Gas of a request: once, and for each message. Older wallets take less than V4. */
const GAS = { v4: { base: 2666, each: 642 }, v5: { base: 4222, each: 717 } };

/**
 * The nanotons that the wallet pays beside the amounts if the transfer runs at `time` (unix seconds). Show the fee of
 * now; test the balance with the time of the transfer's timeout, since storage is charged by the second.
 */
export function estimateFees(
  config: ChainConfig,
  { wallet, external, messages, sendMode }: BuiltTransfer,
  { storageStat, balance }: Pick<WalletState, 'storageStat' | 'balance'>,
  time: number,
): bigint {
  const masterchain = wallet.address.workChain === -1;
  const { gas, message: messagePrices } = masterchain ? config.masterchain : config.workchain;

  const storage = storageStat
    ? BigInt(storageStat.duePayment ?? 0) +
      computeStorageFees({
        now: Math.floor(time),
        lastPaid: storageStat.lastPaid,
        storagePrices: config.storage,
        storageStat: storageStat.used,
        special: false,
        masterchain,
      })
    : 0n;
  const { base, each } = wallet instanceof WalletContractV5 ? GAS.v5 : GAS.v4;
  const compute = computeGasPrices(BigInt(base + each * messages.length), { ...gas, flatPrice: gas.flatGasPrice });

  let fees = storage + compute + importFee(messagePrices, external);
  for (const message of messages) {
    const toMasterchain = message.info.type === 'internal' && message.info.dest.workChain === -1;
    const prices = toMasterchain ? config.masterchain.message : messagePrices;
    fees += forwardFee(prices, message, sendMode === SendMode.Usual ? undefined : balance);
  }
  return fees;
}

/** The most that a draft's one message can carry, with its fees paid apart, when it runs as late as `timeout`. */
export function largestAmount(config: ChainConfig, draft: TransferDraft, state: WalletState, timeout: number): bigint {
  const leftBy = (amount: bigint) => {
    const left = state.balance - estimateFees(config, buildTransfer(withAmount(draft, amount), state), state, timeout);
    return left > 0n ? left : 0n;
  };
  // A smaller amount may be written in fewer bytes, and then costs less.
  const safe = leftBy(state.balance);
  const larger = leftBy(safe);
  return larger > safe && leftBy(larger) >= larger ? larger : safe;
}

/**
 * Sending the whole balance would take along what a wallet holds beside it: such a wallet sends the largest amount in its
 * place. Any other draft stays as it is. Call it anew with the state that is signed, for the amount shrinks by the second.
 */
export function keepingTheRest(
  config: ChainConfig,
  draft: TransferDraft,
  state: WalletState,
  timeout: number,
): TransferDraft {
  const sendsAll = draft.messages.length === 1 && draft.messages[0]?.amountAll;
  if (!sendsAll || !state.holdsMore) return draft;
  return withAmount(draft, largestAmount(config, draft, state, timeout));
}

const withAmount = (draft: TransferDraft, amount: bigint): TransferDraft => ({
  ...draft,
  messages: draft.messages.map((message) => ({ ...message, amount, amountAll: false })),
});
