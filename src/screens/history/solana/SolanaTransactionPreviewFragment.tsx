/*
 * Turns one transfer within a settled Solana transaction into a movement as the owner sees it,
 * with direction, parties, amount and mint, and draws it in the shared preview. Title, comment,
 * reference and the parameters for sending again are all derived from that movement and its
 * transaction.
 */
import { fragment, useParams } from '@/navigation/fragment';
import { commentOf, movementOf, referencesOf } from '@/sync/history/solanaMovements';
import { isSolanaImitation, useTokenSymbol } from '@/sync/solana/tokenDisplay';
import { unitsText } from '@/ui/format/amountTexts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { PreviewFrame } from '../preview/components/PreviewFrame';
import { SolanaTxPreview } from './components/preview';
import { solanaPreviewToTransferParams, titleOfMovement } from './data/movements';

/** All about one movement of a settled Solana transaction. */
export const SolanaTransactionPreviewFragment = fragment(SolanaTransactionPreview);

function SolanaTransactionPreview() {
  const { owner, transaction, transfer } = useParams<'SolanaTransaction'>();
  const theme = useTheme();
  const movement = movementOf(transfer, transaction, owner);
  const { kind, from, to, address, amount, mint } = movement;
  const symbol = useTokenSymbol(owner, mint);
  const comment = commentOf(transaction, owner);
  // `impostors` may be absent, and `spam` is then undefined, which counts as not spam below.
  const spam = transaction.impostors?.includes(address);
  const reference = referencesOf(movement, transaction);
  // A movement marked as spam can't be repeated, since that would fill in the impostor's address
  // for a new transfer.
  const again = spam ? null : solanaPreviewToTransferParams(movement, { comment, reference });
  // Green is kept for money that came in and isn't spam. The error check below goes first: in a
  // failed transaction even an incoming amount is drawn in the secondary colour.
  const color = kind === 'in' && !spam ? theme.accentGreen : undefined;
  return (
    <PreviewFrame time={transaction.timestamp} again={again && { type: 'solana', ...again }}>
      <SolanaTxPreview
        title={titleOfMovement(movement, transaction)}
        amount={unitsText(amount, { symbol })}
        isScam={isSolanaImitation(mint, symbol)}
        amountColor={transaction.transactionError === null ? color : theme.textSecondary}
        spam={spam}
        kind={kind}
        from={from}
        to={to}
        comment={comment}
        signature={transaction.signature}
      />
    </PreviewFrame>
  );
}
