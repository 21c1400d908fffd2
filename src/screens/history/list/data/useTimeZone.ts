import { useSyncExternalStore } from 'react';
import { onReturn } from '@/core/lifecycle/useAppVisible';

/** In minutes from UTC. Changes at the first return to the app after a journey to another zone. */
export const useTimeZone = (): number => useSyncExternalStore(onReturn, () => new Date().getTimezoneOffset());
