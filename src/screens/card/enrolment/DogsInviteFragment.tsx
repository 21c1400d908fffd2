/*
 * Shows an invitation on a black screen: a tilted card on a lit stage, a title, a text and one
 * button. Pressing the button marks the invitation as shown and replaces the whole navigation
 * stack with the onboarding route for the network in use. The stage is drawn in layers, glow
 * first, then the card, then the line, so their order in the markup decides what covers what.
 */
import { Image } from 'expo-image';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Defs, LinearGradient, RadialGradient, Rect, Stop } from 'react-native-svg';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { resolveOnboarding } from '@/navigation/startRoute';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { setDogsInvShown } from '@/sync/card/invitations';
import { RoundButton } from '@/ui/components/RoundButton';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { centredText } from '@/ui/theme/centredText';
import { Typography } from '@/ui/theme/typography';
import dogsCard from '../../../../assets/cards/dogsLarge.webp';

/** Greets whom the partner has invited. It is dark in either palette. */
export const DogsInviteFragment = systemFragment(DogsInviteScreen);

function DogsInviteScreen() {
  const { navigateAndReplaceAll } = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const { top, bottom } = useSafeAreaInsets();
  useStatusBarOnFocus('light');
  const goOn = () => {
    // The mark is set here and not when the screen appears, so an app closed before the button is
    // pressed leaves it unset.
    setDogsInvShown(true);
    navigateAndReplaceAll(resolveOnboarding(isTestnet, false));
  };
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: bottom + 16 }]}>
      <ScrollView contentContainerStyle={styles.content}>
        <CardOnStage />
        <Text role="heading" style={[Typography.semiBold27_32, styles.text, styles.title]}>
          {t('products.nuvela.dogsInvite.title')}
        </Text>
        <Text style={[Typography.regular17_24, styles.text]}>{t('products.nuvela.dogsInvite.subtitle')}</Text>
      </ScrollView>
      <RoundButton title={t('common.continue')} onPress={goOn} style={styles.button} />
    </View>
  );
}

/**
 * Also the centre height and the radius of the glow. In a window 400 wide the circle sits at (200,
 * 260), on the stage's lower edge, and fades to nothing 260 higher, just at the upper edge.
 */
const STAGE_HEIGHT = 260;

/** The card rises from behind a line, in a glow. */
function CardOnStage() {
  // The gradient is given in user space, where its centre has to be a number and not a share of
  // the width, so the window is measured.
  const { width } = useWindowDimensions();
  return (
    <View style={styles.stage}>
      <Svg width={width} height={STAGE_HEIGHT} style={StyleSheet.absoluteFill}>
        <Defs>
          <RadialGradient
            id="dogsGlow"
            gradientUnits="userSpaceOnUse"
            cx={width / 2}
            cy={STAGE_HEIGHT}
            r={STAGE_HEIGHT}
          >
            <Stop offset={0} stopColor="white" stopOpacity={0.45} />
            <Stop offset={1} stopColor="white" stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#dogsGlow)" />
      </Svg>
      <Image source={dogsCard} alt="" style={styles.card} />
      <Svg width={width} height={2} style={styles.line}>
        <Defs>
          <LinearGradient id="dogsLine">
            <Stop offset={0} stopColor="white" stopOpacity={0} />
            <Stop offset={0.5} stopColor="white" />
            <Stop offset={1} stopColor="white" stopOpacity={0} />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#dogsLine)" />
      </Svg>
    </View>
  );
}

/**
 * The stage cuts off what overflows, and that makes the card seem to rise from behind the line.
 * Tilted by 15 degrees, its 252 by 161 take up about 221 in height; with the margin of -4 the
 * lowest corner ends some 34 below the edge and is hidden. Without `overflow: 'hidden'` it would
 * reach into the title's margin. `flexGrow` centres the content when it is short and still lets it
 * scroll when large text makes it taller.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'black' },
  content: { flexGrow: 1, justifyContent: 'center', paddingBottom: 32 },
  stage: { height: STAGE_HEIGHT, alignItems: 'center', justifyContent: 'flex-end', overflow: 'hidden' },
  card: { width: 252, height: 161, marginBottom: -4, borderRadius: 16, transform: [{ rotate: '-15deg' }] },
  line: { position: 'absolute', left: 0, bottom: 0 },
  text: { paddingHorizontal: 24, color: 'white', ...centredText },
  title: { marginTop: 40, marginBottom: 12 },
  button: { marginHorizontal: 16 },
});
