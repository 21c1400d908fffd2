/*
 * Draws QR codes for TON and Solana, with a token's picture, and with no data at all. One code can
 * be switched in place between two sizes and colours, which shows that a mounted code follows its
 * props and not just its first values.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { QRCode } from '@/screens/links/receive/components/QRCode';
import { RoundButton } from '@/ui/components/RoundButton';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

const link = 'https://quillon.test/transfer/UQBvpWAdIMYj6BfrHqYnpmrYIQC46nXRxTO69tR9HZfZFyKT';

export function Codes() {
  const theme = useTheme();
  // Switches size and colour together: 262 with no colour given, so the component's own applies,
  // or 230 in the accent colour.
  const [isChanged, setIsChanged] = useState(false);
  return (
    <>
      <Sample name="TON, 262 and 230">
        <View style={styles.ground}>
          <QRCode type="ton" data={link} size={isChanged ? 230 : 262} color={isChanged ? theme.accent : undefined} />
        </View>
        <RoundButton title="Other colour and size" display="secondary" onPress={() => setIsChanged(!isChanged)} />
      </Sample>
      <Sample name="A token's picture, Solana, and nothing to encode, 184">
        <View style={styles.ground}>
          <QRCode type="ton" data={`${link}?text=Top%20Up`} size={184} icon={samplePicture} />
          <QRCode type="solana" data="solana:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v" size={184} />
          <QRCode type="ton" data="" size={184} />
        </View>
      </Sample>
    </>
  );
}

/**
 * The ground is plain white and not a theme colour, so the codes stand on the same background in a
 * dark theme.
 */
const styles = StyleSheet.create({
  ground: { alignSelf: 'center', gap: 32, padding: 16, borderRadius: 20, backgroundColor: 'white' },
});
