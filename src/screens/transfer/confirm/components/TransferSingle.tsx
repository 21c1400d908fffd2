/*
 * Turns a loaded order into what the single-message view draws: operation and contract-call flag
 * come from its first message, the shares from the whole transfer and the balance, and the
 * caller's remaining props pass through untouched.
 */
import { useNetwork } from '@/core/network';
import type { LoadedTransfer } from '../data/loadedTransfer';
import { callsContract, onlyGainsOf, operationOf } from '../data/summary';
import { CallNotes } from './notes';
import { TransferSingleView, type TransferSingleViewProps } from './TransferSingleView';

interface TransferSingleProps extends Pick<TransferSingleViewProps, 'onSetUseGasless' | 'isBusy' | 'onHeadLayout'> {
  transfer: LoadedTransfer;
  /** Of the sending wallet, in nanotons. */
  balance: bigint;
}

/** An order of one message. */
export function TransferSingle({ transfer, balance, ...rest }: TransferSingleProps) {
  const network = useNetwork();
  const { messages, order } = transfer;
  // The order must hold at least one message, since the assertion checks nothing at run time. The
  // call notes get the whole list instead.
  const message = messages[0]!;
  return (
    <TransferSingleView
      sender={transfer.account.address}
      isLedger={transfer.account.isLedger}
      app={order.app}
      operation={operationOf(message, network)}
      isContractCall={callsContract(message)}
      shares={onlyGainsOf(transfer, balance)}
      text={transfer.text}
      fees={transfer.fees}
      notes={<CallNotes messages={messages} app={order.app} />}
      {...rest}
    />
  );
}
