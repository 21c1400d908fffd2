/*
 * Lets the user try pictures and colours on a large preview before handing back a choice. Both are
 * indexes, into `avatarImages` and `avatarColors`, that start from the route's parameters and live
 * in the screen's state, so the preview follows each tap. `Choices` draws either row without
 * keeping the choice itself: it gets the chosen index and reports taps through `onChoose`. Only
 * the save button calls the `callback` parameter.
 */
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColors } from '@/ui/avatars/avatarColors';
import { avatarImages } from '@/ui/avatars/avatarImages';
import { circle } from '@/ui/avatars/circle';
import { Press } from '@/ui/components/Press';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, SettingsScreen } from '@/ui/components/SettingsScreen';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Chooses a wallet's picture and the colour behind it. It stores nothing: the choice goes back to whoever asked. */
export const AvatarPickerFragment = fragment(AvatarPickerScreen);

function AvatarPickerScreen() {
  const theme = useTheme();
  // Sets the size of the preview: a window 800 high gives 320 - 64 = 256.
  const { height } = useWindowDimensions();
  const { goBack } = useTypedNavigation();
  const { callback, hash, initColor, isLedger } = useParams<'AvatarPicker'>();
  // The parameters are only the first values of the state. They are also what the save button
  // compares with, so tapping back to the first choice disables it again.
  const [picture, setPicture] = useState(hash);
  const [colour, setColour] = useState(initColor);

  // Both indexes are handed over, also one that wasn't changed. A Ledger wallet has no row of
  // pictures, so its `picture` is still the `hash` it came with.
  const save = () => {
    goBack();
    callback(picture, colour);
  };
  return (
    <SettingsScreen title={t('wallets.settings.changeAvatar')}>
      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.preview}>
          <Avatar
            id=""
            size={Math.floor(height / 2.5) - 64}
            hash={picture}
            backgroundColor={avatarColors[colour]}
            borderColor={theme.transparent}
            isLedger={isLedger}
            theme={theme}
          />
        </View>
        {isLedger ? null : (
          <Choices
            title={t('wallets.settings.selectAvatarTitle')}
            count={avatarImages.length}
            size={72}
            chosen={picture}
            frameColor={theme.accent}
            onChoose={setPicture}
            draw={(index) => <Avatar id="" size={68} hash={index} borderWidth={0} theme={theme} />}
          />
        )}
        <Choices
          title={t('wallets.settings.selectColorTitle')}
          count={avatarColors.length}
          size={46}
          chosen={colour}
          frameColor={avatarColors[colour]}
          onChoose={setColour}
          draw={(index) => <View style={[circle(34), { backgroundColor: avatarColors[index] }]} />}
        />
      </ScrollView>
      <Buttons>
        <RoundButton title={t('contacts.save')} disabled={picture === hash && colour === initColor} onPress={save} />
      </Buttons>
    </SettingsScreen>
  );
}

/**
 * Used both for the style of the row and for the scroll position in `showChosen`, which have to
 * agree.
 */
const GAP = 12;

interface ChoicesProps {
  title: string;
  count: number;
  /** Of each frame. */
  size: number;
  /**
   * An index from 0 to `count` - 1. Any other value leaves all frames transparent.
   */
  chosen: number;
  frameColor: string | undefined;
  onChoose: (index: number) => void;
  /**
   * Draws what is inside a frame, which has to be smaller than `size`: a picture of 68 in a frame
   * of 72 leaves 2 on each side, just the border. A colour of 34 in 46 leaves 6, so a ring of 4
   * stays free.
   */
  draw: (index: number) => ReactNode;
}

/** A row of round things, with a frame around the chosen one. */
function Choices({ title, count, size, chosen, frameColor, onChoose, draw }: ChoicesProps) {
  const theme = useTheme();
  const { width } = useWindowDimensions();
  const row = useRef<ScrollViewInstance>(null);
  // Brings the right edge of the chosen frame near the middle. With index 5, size 72 and a width
  // of 400, x is 6 * 84 - 200 = 304. The frame starts at 16 + 5 * 84 = 436, so it is seen from 132
  // to 204. For the first frames the result is negative and becomes 0. It runs when the content
  // gets its size, not on a tap, so the row doesn't jump under the finger.
  const showChosen = () =>
    row.current?.scrollTo({ x: Math.max(0, (chosen + 1) * (size + GAP) - width / 2), animated: false });
  return (
    <View role="radiogroup" aria-label={title}>
      <Text style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}>{title}</Text>
      <ScrollView
        ref={row}
        onContentSizeChange={showChosen}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.row}
      >
        {[...Array(count).keys()].map((index) => (
          <Press
            key={index}
            role="radio"
            label={`${title} ${index + 1}`}
            checked={index === chosen}
            onPress={() => onChoose(index)}
            style={[circle(size), styles.frame, { borderColor: index === chosen ? frameColor : theme.transparent }]}
          >
            {draw(index)}
          </Press>
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * Each frame has its border even when it isn't chosen, only transparent, so a choice shifts
 * nothing. `flexGrow` on `content` and `preview` gives the preview the height that the rows leave.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, gap: 12, paddingVertical: 8 },
  preview: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  title: { paddingHorizontal: 16 },
  row: { gap: GAP, paddingHorizontal: 16, paddingVertical: 8 },
  frame: { borderWidth: 2, alignItems: 'center', justifyContent: 'center' },
});
