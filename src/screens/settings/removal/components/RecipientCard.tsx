/*
 * Edits the address that gets the coins, and warns about a malformed one or one known for spam.
 * The text belongs to the parent, while this card only remembers whether it was edited. Both
 * warnings are derived from the text on each render. They don't stop the user from going on.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { type Address, parseAddress } from '@/ton/address';
import { ATextInput } from '@/ui/components/ATextInput';
import { Card } from '@/ui/components/Card';
import { Icon } from '@/ui/icons/Icon';
import { SpamLabel } from '@/ui/logos/SpamLabel';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useIsSpamRecipient } from '@/ui/transfer/parties';

/**
 * The user-friendly form of an address is 36 bytes in base64, which makes 48 characters.
 */
const ADDRESS_LENGTH = 48;

/** Where the coins of a deleted wallet go. */
export function RecipientCard({ text, onChange }: { text: string; onChange: (text: string) => void }) {
  const theme = useTheme();
  // Keeps an empty field from being called wrong before the user has typed anything.
  const [isTouched, setTouched] = useState(false);
  // A shorter text may still become an address.
  const recipient = parseAddress(text);
  // So 47 characters raise no error, while 48 that don't parse do. An emptied field counts as
  // invalid once it was edited.
  const isInvalid = text === '' ? isTouched : text.length >= ADDRESS_LENGTH && !recipient;
  return (
    <Card style={styles.card}>
      <View style={styles.title}>
        <Icon name="info" color={theme.iconNav} />
        <Text
          role="heading"
          aria-level={2}
          style={[Typography.semiBold17_24, styles.shrinks, { color: theme.textPrimary }]}
        >
          {t('deleteAccount.checkRecipient')}
        </Text>
      </View>
      <ATextInput
        label={t('common.recipientAddress')}
        value={text}
        onValueChange={(typed) => {
          setTouched(true);
          // Pasted addresses may hold spaces or line breaks, and this field is multiline. Without
          // them, the length check counts only characters of the address.
          onChange(typed.replace(/\s/g, ''));
        }}
        multiline
        blurOnSubmit
        keyboardType="ascii-capable"
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        style={[styles.field, { backgroundColor: theme.elevation }]}
      />
      {isInvalid ? (
        <Animated.View entering={FadeIn} exiting={FadeOut}>
          <Text style={[Typography.regular13_18, { color: theme.accentRed }]}>
            {t('transfer.error.invalidAddress')}
          </Text>
        </Animated.View>
      ) : null}
      {recipient ? <SpamWarning recipient={recipient} /> : null}
      <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
        {t('deleteAccount.checkRecipientDescription')}
      </Text>
    </Card>
  );
}

/**
 * A component of its own because the hook needs a parsed address, and a hook can't be called under
 * a condition.
 */
function SpamWarning({ recipient }: { recipient: Address }) {
  if (!useIsSpamRecipient(recipient)) return null;
  return (
    <View style={styles.spam}>
      <SpamLabel />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 12 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 13 },
  shrinks: { flexShrink: 1 },
  // The label keeps its distance from a name.
  spam: { flexDirection: 'row', marginLeft: -10 },
  field: { padding: 16, borderRadius: 16, outlineOffset: -2 },
});
