/*
 * Shows a pending Solana transaction from the route's parameters, kept current by the followed
 * record. A plain transfer (`tx`) goes to the shared Solana preview with its amount, parties and
 * comment. Any other is drawn as its list of instructions, followed by a row for the signature. In
 * both cases the record's `id` serves as the signature.
 */
import { fragment, useParams } from '@/navigation/fragment';
import { isSolanaImitation } from '@/sync/solana/tokenDisplay';
import { unitsText } from '@/ui/format/amountTexts';
import { Rows } from '@/ui/transfer/rows';
import { TransferInstructionView } from '../../transfer/solana/components/TransferInstructionView';
import { titleOfPending } from '../data/titles';
import { PreviewFrame } from '../preview/components/PreviewFrame';
import { useFollowedSolanaRecord } from '../preview/data/useFollowedRecord';
import { SolanaTxInfo, SolanaTxPreview } from './components/preview';

/** All about a Solana transaction that the history doesn't show yet. */
export const PendingSolanaTransactionPreviewFragment = fragment(PendingSolanaTransactionPreview);

function PendingSolanaTransactionPreview() {
  // The parameter is a snapshot from the moment of navigation. Reading `opened` further down would
  // freeze the screen at that state, so everything below uses `transaction`.
  const { owner, transaction: opened } = useParams<'SolanaPendingTransaction'>();
  const transaction = useFollowedSolanaRecord(opened, owner);
  // `again` is null, so there is no button to repeat a transfer from here. A transfer without a
  // token is one of SOL: the amount falls back to that symbol, and the check for imitations is
  // skipped, as there is no mint to compare.
  return (
    <PreviewFrame time={transaction.time} again={null}>
      {transaction.type === 'tx' ? (
        <SolanaTxPreview
          title={titleOfPending(transaction)}
          amount={unitsText(transaction.tx.amount, transaction.tx.token ?? { symbol: 'SOL' })}
          isScam={!!transaction.tx.token && isSolanaImitation(transaction.tx.token.mint, transaction.tx.token.symbol)}
          kind="out"
          from={owner}
          to={transaction.tx.target}
          comment={transaction.tx.comment}
          signature={transaction.id}
        />
      ) : (
        <>
          {transaction.instructions.map((instruction, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: their order never changes
            <TransferInstructionView key={position} instruction={instruction} owner={owner} />
          ))}
          <Rows>
            <SolanaTxInfo signature={transaction.id} />
          </Rows>
        </>
      )}
    </PreviewFrame>
  );
}
