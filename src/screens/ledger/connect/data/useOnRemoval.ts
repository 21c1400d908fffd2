import { useEffect, useEffectEvent } from 'react';
import { useTypedNavigation } from '@/navigation/typedNavigation';

/** Runs when the screen leaves its stack, before the one below it is seen again. */
export function useOnRemoval(handler: () => void): void {
  const { base } = useTypedNavigation();
  const onRemoval = useEffectEvent(handler);
  useEffect(() => base.addListener('beforeRemove', () => onRemoval()), [base]);
}
