import { useWindowDimensions } from 'react-native';
import { isIos } from '@/platform/os';
import { YieldingScene } from '@/ui/drawings/Scene';

/** Each is drawn in the light and in the dark palette. Only Android has the cable. */
const ledgerImages = { ios: 'ledgerByBluetooth', android: 'ledgerByCable' } as const;

/** A phone and a device, in a square that gives way where the screen is short. */
export function LedgerPicture() {
  const { width } = useWindowDimensions();
  return <YieldingScene name={ledgerImages[isIos ? 'ios' : 'android']} size={width - 32} />;
}
