import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import type { Opening, SolanaConfirmation } from '../data/confirmation';
import type { InstructionsTransfer } from '../data/paramsToTransfer';
import { signAndSendSolanaTransaction } from '../data/signAndSend';
import { ConfirmationBody } from './ConfirmationBody';
import { SolanaTransactionAppHeader } from './SolanaTransactionAppHeader';
import { SolanaTransferFees } from './SolanaTransferFees';
import { TransferInstructionView } from './TransferInstructionView';

interface TransferInstructionsProps extends Opening {
  transfer: InstructionsTransfer;
  confirmation: SolanaConfirmation;
}

/** A transaction that a page or a shop has built: a card for each of its instructions. */
export function TransferInstructions({ transfer, account, confirmation }: TransferInstructionsProps) {
  const { app, instructions, transaction } = transfer;
  const owner = solanaAddressFromPublicKey(account.publicKey);
  return (
    <ConfirmationBody
      onConfirm={() => confirmation.confirm((signer) => signAndSendSolanaTransaction(transfer, signer))}
    >
      {app ? <SolanaTransactionAppHeader app={app} /> : null}
      {instructions.map((instruction, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an instruction has only its place, and the list never changes
        <TransferInstructionView key={index} instruction={instruction} owner={owner} />
      ))}
      <SolanaTransferFees transaction={transaction} />
    </ConfirmationBody>
  );
}
