/*
 * Shows one found Bluetooth device as a card with its picture and name. A press passes the
 * descriptor to `onSelect` through `useAction`, whose busy flag goes both to the card and to
 * `RowEnd`, so the chevron and the ring change together.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text } from 'react-native';
import type { BleDescriptor } from '@/platform/ledgerLink.types';
import { Press } from '@/ui/components/Press';
import { useAction } from '@/ui/components/useAction';
import { useTheme } from '@/ui/theme/ThemeProvider';
import picture from '../../../../../assets/devices/hardwareWallet.webp';
import { RowEnd } from './RowEnd';

interface BleDeviceProps {
  device: BleDescriptor;
  /**
   * The card takes its busy state from this promise, so it should settle only once the attempt to
   * connect is over.
   */
  onSelect: (device: BleDescriptor) => Promise<void>;
}

export function BleDevice({ device, onSelect }: BleDeviceProps) {
  const theme = useTheme();
  const [isConnecting, run] = useAction();
  return (
    <Press
      role="button"
      busy={isConnecting}
      onPress={() => run(() => onSelect(device))}
      style={[styles.card, { backgroundColor: theme.surfaceOnElevation }]}
    >
      <Image source={picture} style={styles.picture} aria-hidden />
      <Text numberOfLines={1} style={[styles.name, { color: theme.textPrimary }]}>
        {device.name}
      </Text>
      <RowEnd isBusy={isConnecting} ringSize={12} />
    </Press>
  );
}

/**
 * `flex: 1` gives the name the room between picture and row end, so a long one is cut instead of
 * pushing the chevron out.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 20, marginVertical: 8, borderRadius: 16 },
  picture: { width: 44, height: 44 },
  name: { flex: 1, fontSize: 18, fontWeight: '600' },
});
