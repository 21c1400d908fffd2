import { useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useNuvelaProfile } from '@/sync/card/useNuvelaProfile';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { useToaster } from '@/ui/feedback/Toasts';
import { failureText } from './client';
import { closeOrder, createOrderMaker, type OrderInput, type OrderToClose } from './orderActions';
import { useOwner } from './orders';

/** Above the buttons at the lower edge. */
export function useFailureToast(): (error: unknown) => null {
  const toaster = useToaster();
  const { bottom } = useSafeAreaInsets();
  return (error) => {
    toaster.show({ type: 'error', message: failureText(error), marginBottom: bottom + 88 });
    return null;
  };
}

/** The action gives the new order, or null once it has shown its failure. */
export function useCreateChangellyTransaction(): (input: OrderInput) => Promise<ChangellyTransaction | null> {
  const owner = useOwner();
  const profile = useNuvelaProfile(owner.wallet);
  const [makeOrder] = useState(createOrderMaker);
  const showFailure = useFailureToast();
  return (input) => makeOrder(input, owner, profile?.userId).catch(showFailure);
}

/** The action gives true, or null once it has shown its failure. */
export function useResolveChangellyTransaction(): (order: OrderToClose) => Promise<true | null> {
  const owner = useOwner();
  const showFailure = useFailureToast();
  return (order) => closeOrder(order, owner).then(() => true as const, showFailure);
}
