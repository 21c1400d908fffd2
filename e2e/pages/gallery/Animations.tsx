/*
 * Plays the app's animations in the ways they are used: once with a report at the end, standing
 * still, starting by themselves, and looping at their real sizes. A second component lays out
 * chosen frames of each animation side by side. Both walk the same list of animations, so an entry
 * added there appears in both.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { PasscodeSuccess } from '@/security/passcode/PasscodeSuccess';
import { hello } from '@/ui/animations/stickers/hello';
import { LottieAnimView } from '@/ui/components/LottieAnimView';
import { RoundButton } from '@/ui/components/RoundButton';
import { animations } from '../../support/animations';
import { Sample } from './Sample';

const square = (side: number) => ({ width: side, height: side });

export function Animations() {
  // Mounting is what starts the run and unmounting is what ends it, so pressing Leave and then Run
  // once begins from a new instance.
  const [isShown, setIsShown] = useState(false);
  // Kept outside the mounted part, so the count survives leaving. The updater form adds to the
  // latest count even if the callback was created in an earlier render.
  const [reports, setReports] = useState(0);
  return (
    <>
      <Sample name={`Single runs reported: ${reports}`}>
        <RoundButton title={isShown ? 'Leave' : 'Run once'} onPress={() => setIsShown(!isShown)} />
        {isShown ? (
          <View testID="single run">
            <PasscodeSuccess title="Done" onSuccess={() => setReports((count) => count + 1)} />
          </View>
        ) : null}
      </Sample>
      <Sample name="Without autoplay, without loop, and at frame 90" row>
        <View testID="standing" style={{ flexDirection: 'row' }}>
          <LottieAnimView source={hello} style={square(96)} />
          <LottieAnimView source={hello} style={square(96)} autoPlay />
          <LottieAnimView source={hello} style={square(96)} startFrame={90} />
        </View>
      </Sample>
      <Sample name="At their real sizes" row>
        {animations.map(({ source, size }) => (
          <View key={source.nm} testID={source.nm}>
            <LottieAnimView source={source} style={square(size)} autoPlay loop />
          </View>
        ))}
      </Sample>
    </>
  );
}

/**
 * One row per animation with one picture per listed frame, none of them told to play. Names and
 * frames serve as React keys, so names must differ across the list and frames within one
 * animation.
 */
export function AnimationFrames() {
  return animations.map(({ source, poses }) => (
    <Sample key={source.nm} name={source.nm} row style={{ gap: 2 }}>
      {poses.map((frame) => (
        <LottieAnimView key={frame} source={source} style={square(88)} startFrame={frame} />
      ))}
    </Sample>
  ));
}
