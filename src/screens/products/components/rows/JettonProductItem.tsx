import { memo, Suspense } from 'react';
import { usePrice } from '@/sync/prices/prices';
import type { JettonProductItemProps } from './JettonFrame';
import { JettonPlaceholder } from './JettonPlaceholder';
import { JettonRow } from './JettonRow';

/** The row of one jetton. It is drawn anew only for a new record, so hand over the record itself and lasting functions. */
export const JettonProductItem = memo(function JettonItem(props: JettonProductItemProps) {
  const [, currency] = usePrice();
  return (
    <Suspense fallback={<JettonPlaceholder {...props} />}>
      <JettonRow {...props} currency={currency} />
    </Suspense>
  );
});
