/*
 * Stacks the camera's picture, a dimmed layer with a clear square, a hint and two buttons, the
 * later ones on top. Codes reach onCode by two ways: from the camera while isScanning holds, and
 * from a picture out of the gallery. When the camera is ready it hands its ratios to prepareRatio,
 * which on Android gives back a ratio and a margin and lets the cover fade.
 */
import { useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Path } from 'react-native-svg';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { CodeCamera } from '@/platform/CodeCamera';
import { isAndroid } from '@/platform/os';
import { Press } from '@/ui/components/Press';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useAction } from '@/ui/components/useAction';
import { Icon } from '@/ui/icons/Icon';
import { Typography } from '@/ui/theme/typography';
import { getRectPath } from '../../receive/data/qrPaths';
import { readFromGallery } from '../data/readFromGallery';
import { useCameraAspectRatio } from '../data/useCameraAspectRatio';

export const BACKDROP = '#1A1A1A';

interface ViewfinderProps {
  /** Under another screen, such as the lock, the camera is off. */
  isInSight: boolean;
  /**
   * When false, the camera stays mounted and its picture goes on, but its codes are no longer
   * passed on. The gallery button does not look at this flag.
   */
  isScanning: boolean;
  /** Without a text for a picture that holds no code. */
  onCode: (text?: string) => void;
  onClose: () => void;
}

/** The camera's picture, with a window to aim at, the gallery and the torch. */
export function Viewfinder({ isInSight, isScanning, onCode, onClose }: ViewfinderProps) {
  const { width, height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const { ratio, imagePadding, prepareRatio, ready } = useCameraAspectRatio();
  // Kept outside the camera, so the choice outlasts the time when isInSight is false and is given
  // to the next camera.
  const [isTorchOn, setIsTorchOn] = useState(false);
  // readFromGallery catches its own errors and then resolves to undefined, so onCode also runs
  // without a text after a refusal or a failure.
  const [isPicking, run] = useAction();

  // Leaves 45 on each side: a window 390 wide gives a window of 300 to aim at. The same 45 is the
  // hole's left edge below and the inset of the row of buttons, so the three change together.
  const side = width - 90;
  // Centres the square, then lifts it by both insets. With a height of 844, a side of 300 and
  // insets of 47 and 34, that is 272 - 81 = 191.
  const top = (height - side) / 2 - insets.top - insets.bottom;
  // Two outlines in one path. Under the evenodd rule the area inside both counts as outside, so
  // the square stays clear while the rest is dimmed. The outer one is as wide as the window is
  // high, which covers the full width in portrait.
  const dimmed = `${getRectPath(0, 0, height, height, 10, 10, 10, 10)} ${getRectPath(45, top, side, side, 16, 16, 16, 16)}`;

  return (
    <View style={styles.screen}>
      {isInSight ? (
        <CodeCamera
          ratio={ratio}
          isTorchOn={isTorchOn}
          onCode={isScanning ? onCode : undefined}
          onReady={prepareRatio}
          onError={(error) => captureError(error, 'scanner:camera')}
          style={[StyleSheet.absoluteFill, { marginVertical: imagePadding }]}
        />
      ) : null}
      {/* Hides the jump of the picture when it gets its shape. */}
      {isAndroid ? <Animated.View style={[styles.cover, fading, { opacity: ready ? 0 : 1 }]} /> : null}
      <Svg width={width} height={height} style={StyleSheet.absoluteFill} aria-hidden>
        <Path d={dimmed} fill="black" fillOpacity={0.5} fillRule="evenodd" />
      </Svg>
      <Text style={[Typography.medium17_24, styles.hint, { top: top + side + 8 }]}>{t('qr.title')}</Text>
      <View style={[styles.buttons, { bottom: insets.bottom + 24 }]}>
        <Press
          role="button"
          label={t('qr.gallery')}
          busy={isPicking}
          onPress={() => run(() => readFromGallery().then(onCode))}
          style={styles.button}
        >
          <Icon name="gallery" color="white" />
        </Press>
        <Press
          role="switch"
          label={t('qr.torch')}
          checked={isTorchOn}
          onPress={() => setIsTorchOn(!isTorchOn)}
          style={styles.button}
        >
          <Animated.View key={`${isTorchOn}`} entering={FadeIn}>
            <Icon name={isTorchOn ? 'torch' : 'torchOff'} color="white" />
          </Animated.View>
        </Press>
      </View>
      <SheetHeader onClosePressed={onClose} isOverDark options={toTheEdge} />
    </View>
  );
}

const toTheEdge = { contentStyle: { backgroundColor: BACKDROP } };

/**
 * Once the ratio is known the cover stays for another 300 ms, then fades for 350 ms, so it is gone
 * after 650 ms.
 */
const fading = {
  transitionProperty: 'opacity',
  transitionDelay: 300,
  transitionDuration: 350,
  transitionTimingFunction: 'linear',
} as const;

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden', backgroundColor: BACKDROP },
  cover: { ...StyleSheet.absoluteFill, backgroundColor: BACKDROP },
  hint: { position: 'absolute', left: 16, right: 16, textAlign: 'center', color: 'white' },
  buttons: { position: 'absolute', left: 45, right: 45, flexDirection: 'row', justifyContent: 'space-between' },
  button: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.5)',
  },
});
