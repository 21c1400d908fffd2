import type { Address } from '../address';
import type { Cell } from '../cell/Cell';
import { OperationType } from '../messageBody';
import { JETTON_TRANSFER, jettonTransferBody } from './jettonTransfer';

/** Nanotons that go with each of these bodies, to the owner's own jetton wallet. */
export const USDE_MESSAGE_VALUE = 200_000_000n;

interface Transfer {
  owner: Address;
  /** In the token's smallest units. */
  amount: bigint;
  /** Nanotons. */
  fwdAmount?: bigint;
  queryId?: bigint;
}

const buildTransferMessage = (
  operation: number,
  destination: Address,
  { owner, amount, fwdAmount = 100_000_000n, queryId = 69n }: Transfer,
): Cell =>
  jettonTransferBody(
    {
      queryId,
      amount,
      destination,
      responseDestination: owner,
      customPayload: null,
      forwardTonAmount: fwdAmount,
      forwardPayload: null,
    },
    operation,
  );

/** USDe go to the vault. For the owner's USDe wallet. */
export const createDepositLiquidUSDeStakingPayload = (transfer: Transfer & { vaultAddress: Address }): Cell =>
  buildTransferMessage(JETTON_TRANSFER, transfer.vaultAddress, transfer);

/** Shares go back to their minter, which starts the time lock. For the owner's tsUSDe wallet. */
export const createUnstakeLiquidUSDeStakingPayload = (transfer: Transfer & { minterAddress: Address }): Cell =>
  buildTransferMessage(JETTON_TRANSFER, transfer.minterAddress, transfer);

/** Asks for the locked amount once the lock has ended. For the owner's tsUSDe wallet. */
export const createWithdrawLiquidUSDeStakingPayload = (transfer: Transfer & { minterAddress: Address }): Cell =>
  buildTransferMessage(OperationType.LiquidUSDeStakingWithdraw, transfer.minterAddress, transfer);
