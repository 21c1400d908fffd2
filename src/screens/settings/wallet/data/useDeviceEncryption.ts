import { useEffect, useState } from 'react';
import { useAppVisible } from '@/core/lifecycle/useAppVisible';
import { type DeviceEncryption, getDeviceEncryption } from '@/security/keys/deviceEncryption';

/** Null until it is known. Read again whenever the app leaves or returns: the user may have enrolled a finger meanwhile. */
export function useDeviceEncryption(): DeviceEncryption | null {
  const visibility = useAppVisible();
  const [kind, setKind] = useState<DeviceEncryption | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of it is a reason to read.
  useEffect(() => {
    getDeviceEncryption().then(setKind, () => {});
  }, [visibility]);
  return kind;
}
