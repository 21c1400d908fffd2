/*
 * Draws small controls and signs of activity: check boxes, chips, pictures, spinners, progress
 * rings, skeletons and a pending mark. A few respond to presses through local state: the first
 * check box, the links in the second one's text, the chips and the "Further" button, which
 * advances a ring. The pulsing block is a component of its own that drives its animation through a
 * shared value.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { useSharedValue, withRepeat, withTiming } from 'react-native-reanimated';
import { AnimatedSkeleton } from '@/ui/components/AnimatedSkeleton';
import { CheckBox } from '@/ui/components/CheckBox';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { PendingIcon } from '@/ui/components/PendingIcon';
import { PressableChip } from '@/ui/components/PressableChip';
import { ReAnimatedCircularProgress } from '@/ui/components/ReAnimatedCircularProgress';
import { TextLink } from '@/ui/components/TextLink';
import { usePulsatingStyle } from '@/ui/components/usePulsatingStyle';
import { WImage } from '@/ui/components/WImage';
import { useTheme } from '@/ui/theme/ThemeProvider';
import appPlaceholder from '../../../assets/appPlaceholder.png';
import { Chip } from './Chip';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

/**
 * Each text is label, React key and selection value at once, so the texts must differ. The first
 * is chosen at the start.
 */
const chips = ['Explore', 'Extensions', 'Connections'];

export function Indicators() {
  const theme = useTheme();
  const [chosen, setChosen] = useState(chips[0]);
  // Empty until a link in the check box text is pressed, and while empty no "Opened" line is
  // drawn. The box around those links ignores toggling, so what shows up after a press comes from
  // the link alone.
  const [opened, setOpened] = useState('');
  const [isChecked, setChecked] = useState(false);
  // Each press adds 0.2 and wraps at 1: 0.3, 0.5, 0.7, 0.9, then about 0.1 and 0.3 again. The ring
  // thus also runs backwards once per round, from 0.9 to 0.1. The updater form makes quick presses
  // add up.
  const [part, setPart] = useState(0.3);
  // Both spinners take these same settings and differ only in size, 24 and 14, so the stroke of 2
  // looks heavier on the smaller one.
  const spinner = { strokeWidth: 2, color: theme.iconPrimary, progress: 0.8, reverse: true, infiniteRotate: true };
  return (
    <>
      <Sample name="Check boxes">
        <CheckBox checked={isChecked} onToggle={setChecked} text="Don't show this again" />
        <CheckBox
          checked
          onToggle={() => {}}
          text={
            <Text>
              I agree with the <TextLink onPress={() => setOpened('terms')}>terms of use</TextLink> and the{' '}
              <TextLink onPress={() => setOpened('policy')}>privacy policy</TextLink>
            </Text>
          }
        />
        {opened ? <Text style={{ color: theme.textSecondary }}>{`Opened: ${opened}`}</Text> : null}
      </Sample>
      <Sample name="Chips" row>
        <View role="tablist" style={styles.chips}>
          {chips.map((text) => (
            <Chip key={text} text={text} selected={text === chosen} onPress={() => setChosen(text)} />
          ))}
        </View>
      </Sample>
      <Sample name="Pictures: link, blurred while loading, packed, none" row>
        <WImage src={samplePicture} width={46} height={46} borderRadius={23} />
        <WImage src="ipfs://x" blurhash="LEHV6nWB2yk8pyo0adR*.7kCMdnj" width={46} height={46} borderRadius={23} />
        <WImage requireSource={appPlaceholder} width={46} height={46} borderRadius={12} />
        <WImage width={72} height={72} borderRadius={16} />
      </Sample>
      <Sample name="Loading" row>
        <LoadingIndicator simple />
        <LoadingIndicator simple color={theme.textSecondary} />
        <ReAnimatedCircularProgress size={24} {...spinner} />
        <ReAnimatedCircularProgress size={14} {...spinner} />
        <LoadingIndicator />
      </Sample>
      <Sample name="Progress, sweep" row>
        <ReAnimatedCircularProgress
          size={64}
          strokeWidth={8}
          color={theme.accent}
          backdropColor={theme.divider}
          progress={part}
        />
        <ReAnimatedCircularProgress size={64} strokeWidth={4} reverse />
        <PressableChip
          text="Further"
          onPress={() => setPart((value) => (value + 0.2) % 1)}
          style={{ backgroundColor: theme.border }}
        />
      </Sample>
      <Sample name="Placeholders">
        <AnimatedSkeleton />
        <View style={styles.row}>
          <AnimatedSkeleton width={46} height={46} style={styles.round} />
          <AnimatedSkeleton />
        </View>
        <Pulse />
      </Sample>
      <Sample name="Pending">
        <View style={[styles.picture, { backgroundColor: theme.divider }]}>
          <PendingIcon borderColor={theme.backgroundPrimary} />
        </View>
      </Sample>
    </>
  );
}

/**
 * The shared value runs between 0 and 1, and usePulsatingStyle turns it into a style. The frames
 * come from Reanimated, without a React render for each.
 */
function Pulse() {
  const theme = useTheme();
  const progress = useSharedValue(0);
  const style = usePulsatingStyle(progress);
  // Started in an effect so that a render does not restart it. The count of -1 repeats without end
  // and true reverses every other run: 700 ms up, 700 ms down, with no jump from 1 back to 0.
  useEffect(() => {
    progress.set(withRepeat(withTiming(1, { duration: 700 }), -1, true));
  }, [progress]);
  return <Animated.View style={[styles.pulse, { backgroundColor: theme.surfaceOnElevation }, style]} />;
}

/**
 * A radius of 23 is half of 46, which makes the skeleton and the picture round; change them
 * together.
 */
const styles = StyleSheet.create({
  chips: { flexDirection: 'row', gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  round: { borderRadius: 23 },
  pulse: { height: 86, borderRadius: 20 },
  picture: { width: 46, height: 46, borderRadius: 23 },
});
