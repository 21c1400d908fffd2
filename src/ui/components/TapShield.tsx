import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { after } from '@/core/calls/after';

/**
 * Catches taps for a moment, last in its screen. Whoever taps twice means the screen before, and would press what has
 * just come under the finger.
 */
export function TapShield({ ms }: { ms: number }) {
  const [isUp, setUp] = useState(true);
  useEffect(() => after(ms, () => setUp(false)), [ms]);
  // Phones leave out a view that draws nothing, unless it says no.
  return isUp ? <View collapsable={false} style={StyleSheet.absoluteFill} /> : null;
}
