import { useState } from 'react';
import { View } from 'react-native';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { sumOf } from '@/core/money/amounts';
import { useReading } from '@/ui/transfer/useReading';
import type { Opening, SolanaConfirmation } from '../data/confirmation';
import { isLoss } from '../data/isLoss';
import { newAccountsPaidBy } from '../data/newAccountsPaidBy';
import type { InstructionsTransfer } from '../data/paramsToTransfer';
import { signAndSendSolanaTransaction } from '../data/signAndSend';
import { useNewAccountsRent, useSolanaTransactionFees } from '../data/useSolanaTransactionFees';
import { ConfirmationBody } from './ConfirmationBody';
import { SolanaTransactionAppHeader } from './SolanaTransactionAppHeader';
import { TransferInstructionView } from './TransferInstructionView';

interface TransferInstructionsProps extends Opening {
  transfer: InstructionsTransfer;
  confirmation: SolanaConfirmation;
  isSigned: boolean;
}

/**
 * A transaction that a page or a shop has built. It can't be confirmed before its fee and all its amounts are there, nor
 * before all that the wallet gives away has been in sight: those cards come first.
 */
export function TransferInstructions({ transfer, account, confirmation, isSigned }: TransferInstructionsProps) {
  const { app, instructions, transaction } = transfer;
  const owner = solanaAddressFromPublicKey(account.publicKey);
  const rent = useNewAccountsRent(newAccountsPaidBy(owner, instructions));
  const fee = sumOf([useSolanaTransactionFees(transaction), rent]);
  const [shown, setShown] = useState<ReadonlySet<number>>(new Set());
  const isShown = fee !== undefined && shown.size === instructions.length;
  const losses = instructions.filter((one) => isLoss(one, owner));
  const cards = [...losses, ...instructions.filter((one) => !losses.includes(one))];
  const reading = useReading(losses.length > 0);
  const confirm = () =>
    confirmation.confirm((signer) => signAndSendSolanaTransaction(transfer, { ...signer, agreedRent: rent }));

  return (
    <ConfirmationBody
      sender={owner}
      fee={fee}
      onConfirm={isShown ? confirm : undefined}
      isSigned={isSigned}
      reading={reading}
    >
      {app ? <SolanaTransactionAppHeader app={app} /> : null}
      {cards.map((instruction, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an instruction has only its place, and the list never changes
        <View key={index} onLayout={index === losses.length - 1 ? reading.onWholeLayout : undefined}>
          <TransferInstructionView
            instruction={instruction}
            owner={owner}
            onShown={() => setShown((others) => new Set(others).add(index))}
          />
        </View>
      ))}
    </ConfirmationBody>
  );
}
