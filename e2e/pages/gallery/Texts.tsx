/*
 * Shows each typography style under its own name, how PerfText cuts or shrinks a single line, and
 * a language switch. The switch is a component of its own, so its hooks for language and reboot
 * stay apart from the text samples.
 */
import { Text, View } from 'react-native';
import { useReboot } from '@/core/lifecycle/reboot';
import { languageTitles, useLanguage } from '@/i18n/language';
import { t } from '@/i18n/t';
import { PerfText } from '@/ui/components/PerfText';
import { formatDate } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Chip } from './Chip';
import { Sample } from './Sample';

/**
 * Long and without spaces, so it overflows one line and shows where the ellipsis falls.
 */
const address = 'EQBvW8Z5huBkMJYdnfAEM5JqTNkuWX3diqYENkWsIL0XggGG';

export function Texts() {
  const theme = useTheme();
  // Added after the typography style in each array, so it decides the colour.
  const color = { color: theme.textPrimary };
  return (
    <>
      <View style={{ gap: 8 }}>
        {Object.entries(Typography).map(([name, style]) => (
          <Text key={name} style={[style, color]}>
            {name}
          </Text>
        ))}
      </View>
      <Language />
      <Sample name="One line, cut at its end and in its middle">
        <PerfText numberOfLines={1} style={[Typography.regular17_24, color]}>
          {address}
        </PerfText>
        <PerfText numberOfLines={1} ellipsizeMode="middle" style={[Typography.regular17_24, color]}>
          {address}
        </PerfText>
        <PerfText
          numberOfLines={1}
          ellipsizeMode="middle"
          style={[Typography.regular17_24, color, { textAlign: 'center' }]}
        >
          In the middle
        </PerfText>
      </Sample>
      <Sample name="One line, shrunk to fit">
        <PerfText numberOfLines={1} adjustsFontSizeToFit style={[Typography.semiBold32_38, color]}>
          1 234 567 890 123
          <Text style={{ fontSize: 20, color: theme.textSecondary }}>.123456789</Text>
        </PerfText>
        <PerfText numberOfLines={1} adjustsFontSizeToFit style={[Typography.semiBold32_38, color]}>
          12.5
        </PerfText>
      </Sample>
    </>
  );
}

function Language() {
  const theme = useTheme();
  const reboot = useReboot();
  const [language, setLanguage] = useLanguage();
  // The reboot waits for setLanguage and is skipped when that yields a falsy result. Without the
  // wait, the app could start again before the choice is in place.
  const choose = async (code: string) => {
    if (await setLanguage(code)) reboot();
  };
  // In seconds, not milliseconds: the current time less 7 × 86,400 = 604,800. The date is there to
  // show that formatting follows the language as well as the words do.
  const lastWeek = Date.now() / 1000 - 7 * 86_400;
  return (
    <Sample name="Language, which a reboot brings to every screen" row>
      {['en', 'ru'].map((code) => (
        <Chip key={code} text={languageTitles[code]!} selected={code === language} onPress={() => choose(code)} />
      ))}
      <Text style={{ color: theme.textPrimary }}>{`${t('common.today')}, ${formatDate(lastWeek)}`}</Text>
    </Sample>
  );
}
