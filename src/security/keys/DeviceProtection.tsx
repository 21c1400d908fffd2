/*
 * Supplies the words and the picture for the step where the user lets the device guard the
 * wallets. The kind of encryption is looked up in two tables, one for the scene and one for the
 * button's title, while heading and subtitle are the same for all kinds.
 */
import { useWindowDimensions } from 'react-native';
import { t } from '@/i18n/t';
import { PerfText } from '@/ui/components/PerfText';
import { YieldingScene } from '@/ui/drawings/Scene';
import type { SceneName } from '@/ui/drawings/scenes';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { DeviceEncryption } from './deviceEncryption';

const pictures = {
  none: 'face',
  face: 'face',
  fingerprint: 'fingerprint',
  biometric: 'fingerprint',
} satisfies Record<DeviceEncryption, SceneName>;

const actions = {
  none: null,
  face: 'secure.protectFaceID',
  fingerprint: 'secure.protectTouchID',
  biometric: 'secure.protectBiometrics',
} as const satisfies Record<DeviceEncryption, string | null>;

/** What the button says that lets the device guard the wallets. */
export function protectionTitle(encryption: DeviceEncryption): string | undefined {
  // A null in the table means that this kind has no title; callers get undefined for it.
  const action = actions[encryption];
  return action ? t(action) : undefined;
}

/** Says and shows what the device's protection is good for. */
export function DeviceProtection({ encryption }: { encryption: DeviceEncryption }) {
  const theme = useTheme();
  const { width } = useWindowDimensions();
  // Where the longest languages would lose words, there are more lines for them.
  const isNarrow = width < 375;
  // Text first shrinks, to 0.8 of its size in the heading and 0.9 in the subtitle, and is cut only
  // beyond that. A width of 360 allows 2 and 5 lines, a width of 375 only 1 and 3. The scene
  // leaves 32 points free: 390 gives 358.
  return (
    <>
      <PerfText
        role="heading"
        numberOfLines={isNarrow ? 2 : 1}
        adjustsFontSizeToFit
        minimumFontScale={0.8}
        style={[Typography.semiBold32_38, text, { color: theme.textPrimary }]}
      >
        {t('secure.title')}
      </PerfText>
      <PerfText
        numberOfLines={isNarrow ? 5 : 3}
        adjustsFontSizeToFit
        minimumFontScale={0.9}
        style={[Typography.regular17_24, text, { color: theme.textSecondary }]}
      >
        {t('secure.subtitle')}
      </PerfText>
      <YieldingScene name={pictures[encryption]} size={width - 32} />
    </>
  );
}

/**
 * Declared below its use, which works because the component reads it only when it renders.
 */
const text = { ...centredText, marginBottom: 12 } as const;
