import { memo } from 'react';
import type { Address } from '@/ton/address';
import { ellipsiseAddress } from './ellipsiseAddress';

interface AddressComponentProps {
  /** Texts, such as a domain or a Solana address, are shortened as they are. */
  address: Address | string;
  testOnly?: boolean;
  bounceable?: boolean;
  /** Known addresses are always shown in bounceable form. */
  known?: boolean;
  start?: number;
  end?: number;
}

/** A short address, to stand inside a text. */
export const AddressComponent = memo(function AddressComponent(props: AddressComponentProps) {
  const { address, testOnly, bounceable = true, known, start = 4, end = 4 } = props;
  const text = typeof address === 'string' ? address : address.toString({ testOnly, bounceable: known || bounceable });
  return <>{ellipsiseAddress(text, { start, end })}</>;
});
