import { fragment, useParams } from '@/navigation/fragment';
import { isSolanaImitation, useTokenSymbol } from '@/sync/solana/tokenDisplay';
import { unitsText } from '@/ui/format/amountTexts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { PreviewFrame } from '../preview/components/PreviewFrame';
import { SolanaTxPreview } from './components/preview';
import { movementOf, solanaPreviewToTransferParams, titleOfMovement } from './data/movements';

/** All about one movement of a settled Solana transaction. */
export const SolanaTransactionPreviewFragment = fragment(SolanaTransactionPreview);

function SolanaTransactionPreview() {
  const { owner, transaction, transfer } = useParams<'SolanaTransaction'>();
  const theme = useTheme();
  const movement = movementOf(transfer, transaction, owner);
  const { kind, from, to, amount, mint } = movement;
  const symbol = useTokenSymbol(owner, mint);
  const again = solanaPreviewToTransferParams(movement);
  const color = kind === 'in' ? theme.accentGreen : undefined;
  return (
    <PreviewFrame time={transaction.timestamp} again={again && { type: 'solana', ...again }}>
      <SolanaTxPreview
        title={titleOfMovement(movement, transaction)}
        amount={unitsText(amount, { symbol })}
        isScam={isSolanaImitation(mint, symbol)}
        amountColor={transaction.transactionError === null ? color : theme.textSecondary}
        kind={kind}
        from={from}
        to={to}
        signature={transaction.signature}
      />
    </PreviewFrame>
  );
}
