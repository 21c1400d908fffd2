import { CommentRow, Rows } from '../../../transfer/confirm/components/rows';
import type { Opening, SolanaConfirmation } from '../data/confirmation';
import type { InstructionsTransfer } from '../data/paramsToTransfer';
import { signAndSendSolanaTransaction } from '../data/signAndSend';
import { ConfirmationBody } from './ConfirmationBody';
import { SolanaTransactionAppHeader } from './SolanaTransactionAppHeader';
import { SolanaTransferFees } from './SolanaTransferFees';

interface TransferInstructionsProps extends Opening {
  transfer: InstructionsTransfer;
  confirmation: SolanaConfirmation;
}

/** A transaction that a page or a shop has built: a card for each of its instructions. */
export function TransferInstructions({ transfer, confirmation }: TransferInstructionsProps) {
  const { app, instructions, transaction } = transfer;
  return (
    <ConfirmationBody
      onConfirm={() => confirmation.confirm((signer) => signAndSendSolanaTransaction(transfer, signer))}
    >
      {app ? <SolanaTransactionAppHeader app={app} /> : null}
      {instructions.map((instruction, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an instruction has only its place, and the list never changes
        <Rows key={index}>
          <CommentRow label={instruction.program} text={instruction.description ?? instruction.name} />
        </Rows>
      ))}
      <SolanaTransferFees transaction={transaction} />
    </ConfirmationBody>
  );
}
