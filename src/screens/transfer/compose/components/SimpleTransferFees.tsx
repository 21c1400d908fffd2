import { fromNano } from '@/ton/coins';
import { formatAmount, NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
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
      <FeeLine
        fee={`${formatAmount(fromNano(estimation))} ${NATIVE_DISPLAY_SYMBOL}`}
        worth={estimationPrice && `(${estimationPrice})`}
      />
    </SectionCard>
  );
}
