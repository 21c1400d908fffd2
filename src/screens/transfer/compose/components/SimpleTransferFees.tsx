/*
 * Shows the estimated fee as a line in a card, with its price in brackets when one is given.
 */
import { FeeLine } from '@/ui/transfer/FeeLine';
import { SectionCard } from '@/ui/transfer/SectionCard';

interface FeesProps {
  /** In nanotons. */
  estimation: bigint;
  estimationPrice?: string;
}

export function SimpleTransferFees({ estimation, estimationPrice }: FeesProps) {
  return (
    <SectionCard>
      <FeeLine fee={estimation} worth={estimationPrice && `(${estimationPrice})`} />
    </SectionCard>
  );
}
