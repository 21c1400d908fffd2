/*
 * Explains the two address forms in a scrolling text: an opening with a link to the announcement,
 * three headed sections, and a closing link to the proposal. All wording comes from the
 * translations, while the addresses of the links come from the settings.
 */
import { Fragment } from 'react';
import { Text } from 'react-native';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { TextLink } from '@/ui/components/TextLink';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Why an address has two forms. */
export const BounceableFormatAboutFragment = fragment(BounceableFormatAboutScreen);

/**
 * Each number completes two text keys, such as `title_2` and `description_2`. It stops at 3
 * because `description_4` has no heading and is the closing paragraph.
 */
const sections = [1, 2, 3] as const;

/**
 * The closing text gets exactly one colon and a space before its link: 'See' and 'See:' both
 * become 'See: ', since the pattern takes an optional colon at the end and is replaced once.
 */
function BounceableFormatAboutScreen() {
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  const paragraph = [Typography.regular17_24, { color: theme.textSecondary }];
  return (
    <SettingsScreen title={t('newAddressFormat.learnMore')}>
      <Content>
        <Text style={paragraph}>
          {t('newAddressFormat.description_0_0')}
          <Link url={settings.ADDRESS_ANNOUNCEMENT_URL} text={t('newAddressFormat.description_0_link')} />
          {t('newAddressFormat.description_0_1')}
        </Text>
        {sections.map((number) => (
          <Fragment key={number}>
            <Text role="heading" aria-level={2} style={[Typography.medium17_24, { color: theme.textPrimary }]}>
              {t(`newAddressFormat.title_${number}`)}
            </Text>
            <Text style={paragraph}>{t(`newAddressFormat.description_${number}`)}</Text>
          </Fragment>
        ))}
        <Text style={paragraph}>
          {/* The French text brings its own colon, with a space before it. */}
          {t('newAddressFormat.description_4').replace(/:?$/, ': ')}
          <Link url={settings.ADDRESS_PROPOSAL_URL} />
        </Text>
      </Content>
      <Buttons>
        <RoundButton title={t('common.ok')} onPress={goBack} />
      </Buttons>
    </SettingsScreen>
  );
}

/**
 * Without a `text` the address itself is shown, as in the closing paragraph.
 */
const Link = ({ url, text = url }: { url: string; text?: string }) => (
  <TextLink onPress={() => openWithInApp(url)} style={{ textDecorationLine: 'underline' }}>
    {text}
  </TextLink>
);
