/*
 * Shows a stored contact for reading, with buttons to copy, send to and share its address. The
 * address from the route is parsed once, and its shown form then serves the copy, the transfer and
 * the shared message alike, so they agree with what is on the screen. Editing is left to the
 * parent, which swaps this view for the form through `onEdit`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useContact } from '@/sync/parties/useContacts';
import { useShownAddress } from '@/sync/parties/useShownAddress';
import { parseFriendlyAddress } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { addressCopiedText } from '@/ui/addresses/getAddressName';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { Card } from '@/ui/components/Card';
import { Press } from '@/ui/components/Press';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content } from '@/ui/components/SettingsScreen';
import { share } from '@/ui/feedback/share';
import { useCopy } from '@/ui/feedback/useCopy';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { draftOf } from '../data/contactDraft';
import { ContactAvatar } from './ContactAvatar';
import { ContactFields } from './ContactField';

/** Who the contact of a friendly address is, and what can be done with the address. */
export function ContactView({ address, onEdit }: { address: string; onEdit: () => void }) {
  const theme = useTheme();
  const copy = useCopy();
  const { navigateContactAssets } = useTypedNavigation();
  const isLedger = useScreenAccount()?.isLedger;
  // Undefined for text that is no friendly address. The copy button and the actions are then left
  // out, while the name, the fields and the edit button remain.
  const parsed = parseFriendlyAddress(address)?.address;
  const shown = useShownAddress(parsed);
  // Read through the same `draftOf` as the forms, so the fields have one shape in both. It also
  // takes null, which covers a contact that is deleted while this view is open.
  const { name, fields } = draftOf(useContact(address));

  // The transfer gets the full address. Only the text under the name is shortened to 6 characters
  // at each end.
  const send = () => navigateContactAssets({ target: shown, viewType: AssetViewType.Transfer, isLedger });
  // The message is the name and, on the next line, the full address. A share that fails rejects
  // its promise. Nothing depends on the outcome, so the rejection is swallowed here instead of
  // surfacing as an unhandled one.
  const passOn = () => share({ title: t('contacts.title'), message: `${name} \n${shown}` }).catch(() => {});
  // Fields without a value are filtered out before they reach `ContactFields`. If none is left it
  // draws nothing, so no empty card appears. It gets no `onFieldChange` either, which makes the
  // fields read-only.
  return (
    <>
      <Content>
        <View style={styles.head}>
          <ContactAvatar address={parsed} isLarge />
          <Text
            role="heading"
            aria-level={2}
            style={[Typography.semiBold32_38, styles.name, { color: theme.textPrimary }]}
          >
            {name}
          </Text>
          {parsed ? (
            <Press role="button" onPress={() => copy(shown, addressCopiedText())} style={styles.address}>
              <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>
                {ellipsiseAddress(shown, { start: 6, end: 6 })}
              </Text>
              <Icon name="copy" size={16} color={theme.iconPrimary} />
            </Press>
          ) : null}
        </View>
        {parsed ? (
          <Card style={styles.actions}>
            <Action icon="arrowUp" title={t('wallet.actions.send')} onPress={send} />
            <Action icon="share" title={t('common.share')} onPress={passOn} />
          </Card>
        ) : null}
        <ContactFields fields={fields.filter(({ value }) => value)} />
      </Content>
      <Buttons>
        <RoundButton title={t('contacts.edit')} onPress={onEdit} />
      </Buttons>
    </>
  );
}

/**
 * One of the equal columns in the card of actions. The whole column can be pressed, the title as
 * well as the circle.
 */
function Action({ icon, title, onPress }: { icon: IconName; title: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Press role="button" onPress={onPress} style={styles.action}>
      <View style={[styles.circle, { backgroundColor: theme.accent }]}>
        <Icon name={icon} size={20} color={theme.iconUnchangeable} />
      </View>
      <Text style={[Typography.medium15_20, { color: theme.textPrimary }]}>{title}</Text>
    </Press>
  );
}

/**
 * The head centres its children, which lets them take their own width. The limit on `name` makes a
 * long one wrap instead of running past the edges. With `flex: 1` the actions share the card's
 * width evenly.
 */
const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 4, marginBottom: 8 },
  name: { marginTop: 12, maxWidth: '100%', textAlign: 'center' },
  address: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  actions: { flexDirection: 'row' },
  action: { flex: 1, alignItems: 'center', gap: 6 },
  circle: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
});
