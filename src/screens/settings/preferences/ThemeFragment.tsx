/*
 * Offers the system's, the light and the dark theme as a radio group and applies the tapped one
 * through the theme hook, whose value also marks the selected row.
 */
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { ThemeStyle, useThemeStyle } from '@/ui/theme/themeStyle';
import { ChooserRow } from '../components/ChooserRow';

export const ThemeFragment = fragment(ThemeScreen);

/**
 * The rows keep this order. Each value also ends a translation key, `theme.` plus the value, so a
 * new one needs a text.
 */
const choices = [ThemeStyle.System, ThemeStyle.Light, ThemeStyle.Dark];

function ThemeScreen() {
  const [chosen, choose] = useThemeStyle();
  return (
    <SettingsScreen title={t('theme.title')}>
      <Content role="radiogroup">
        {choices.map((style) => (
          <ChooserRow
            key={style}
            title={t(`theme.${style}`)}
            selected={style === chosen}
            onPress={() => choose(style)}
          />
        ))}
      </Content>
    </SettingsScreen>
  );
}
