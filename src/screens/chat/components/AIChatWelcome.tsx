/*
 * Draws the greeting at the top of a conversation as a bot's bubble with a looping sticker. It
 * comes from the app's own texts and is no message of the service.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n/t';
import { hello } from '@/ui/animations/stickers/hello';
import { LottieAnimView } from '@/ui/components/LottieAnimView';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { BubbleBody, BubbleRow, BubbleTime } from './bubble';

export function AIChatWelcome() {
  const color = useTheme().textPrimary;
  // Date.now is passed uncalled, so it runs once per mount and redraws keep the time.
  const [drawnAt] = useState(Date.now);
  return (
    <BubbleRow isBot>
      <LottieAnimView source={hello} autoPlay autoPlayIos loop style={styles.sticker} />
      <BubbleBody isBot>
        <Text style={[Typography.medium17_24, { color }]}>{t('aiChat.welcomeTitle')}</Text>
        <Text style={[Typography.regular17_24, { color }]}>{t('aiChat.welcomeSubtitle')}</Text>
      </BubbleBody>
      <BubbleTime ms={drawnAt} />
    </BubbleRow>
  );
}

const styles = StyleSheet.create({ sticker: { width: 128, height: 128, marginBottom: 6 } });
