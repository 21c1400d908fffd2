import { ScrollView, StyleSheet, Text } from 'react-native';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { RoundButton } from '@/ui/components/RoundButton';
import { useCopy } from '@/ui/feedback/useCopy';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { armorFont } from './armorFont';

interface ArmorTextProps {
  text: string;
  /** Of the button that copies the text; a touch of the text does so too. */
  copyTitle: string;
}

/** Shows an OpenPGP text that is to be sent to someone. */
export function ArmorText({ text, copyTitle }: ArmorTextProps) {
  const theme = useTheme();
  const copyText = useCopy();
  const copy = () => copyText(text, t('common.copied'));
  return (
    <>
      <ScrollView nestedScrollEnabled style={[styles.box, { backgroundColor: theme.surfaceOnBg }]}>
        <ScrollView horizontal>
          <Press role="button" onPress={copy} style={styles.text}>
            <Text style={[armorFont, { color: theme.textPrimary }]}>{text}</Text>
          </Press>
        </ScrollView>
      </ScrollView>
      <RoundButton title={copyTitle} display="secondary" onPress={copy} />
    </>
  );
}

const styles = StyleSheet.create({
  box: { maxHeight: 192, flexGrow: 0, borderRadius: 20 },
  text: { padding: 16 },
});
