/*
 * Shows the parts of the exchange screens for an order at different stages. The same four statuses
 * feed the list items and the status labels, so both can be compared stage by stage, and a held
 * order with an error message fills the details.
 */
import { useState } from 'react';
import { AmountCard } from '@/screens/swap/exchange/components/AmountCard';
import { OrderDetails } from '@/screens/swap/exchange/components/OrderDetails';
import { OrderItemView } from '@/screens/swap/exchange/components/OrderItemView';
import { OrderStatus } from '@/screens/swap/exchange/components/OrderStatus';
import { receivedFace } from '@/screens/swap/exchange/data/coinFace';
import { getOrderState } from '@/screens/swap/exchange/data/vocabulary';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { Sample } from './Sample';

/**
 * The literal types are kept by as const, which lets each entry pass as a status and not as a mere
 * string.
 */
const statuses = ['waiting', 'exchanging', 'finished', 'failed'] as const;

export function Swaps() {
  // One hour after mounting, as an ISO string. The initialiser runs once, so new renders keep the
  // same deadline.
  const [expiresAt] = useState(() => new Date(Date.now() + 3_600_000).toISOString());
  return (
    <>
      <Sample name="AmountCard">
        <AmountCard label="Get" coin={receivedFace('usdcsol')} amount="9 999 999 999.999999" />
      </Sample>
      <Sample name="OrderItemView">
        {statuses.map((status) => (
          <OrderItemView key={status} order={madeUpOrder({ status, expiresAt })} onPress={() => {}} />
        ))}
      </Sample>
      <Sample name="OrderStatus" row>
        {statuses.map((status) => (
          <OrderStatus key={status} expiresAt={expiresAt} {...getOrderState(status)} />
        ))}
      </Sample>
      <Sample name="OrderDetails">
        <OrderDetails
          order={madeUpOrder({ status: 'hold', error: 'The deposit is in another asset' })}
          isPayable={false}
          isPaid={false}
        />
      </Sample>
    </>
  );
}
