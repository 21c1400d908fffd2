/*
 * Shows the recipient either as a closed line or as an editable field with matching card accounts
 * below it. The caller owns the input state and `isActive`; this component reports focus,
 * submission, scans and picks through callbacks. The field stays mounted in both forms, so closing
 * the section only hides it. Opening runs in a circle: a press calls `onInputFocus`, the caller
 * turns `isActive` on, and an effect then focuses the field.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { AddressSearchItem } from '@/navigation/params/settings';
import type { Blockchain } from '@/navigation/params/transfer';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { useContact } from '@/sync/parties/useContacts';
import type { ATextInputRef } from '@/ui/components/ATextInput';
import { outOfReach } from '@/ui/components/outOfReach';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SectionCard } from '@/ui/transfer/SectionCard';
import { type AddressDomainInputState, type InputAction, shortTarget } from '../../data/addressInput';
import { type CardRecipient, searchCardRecipients } from '../../data/cardRecipients';
import { SelectedInput } from '../../data/selectedInput';
import { AddressDomainInput } from './AddressDomainInput';
import { NuvelaAccountsSearch } from './NuvelaAccountsSearch';
import { RecipientAvatar } from './RecipientAvatar';

interface AddressProps {
  account: ScreenAccount;
  state: AddressDomainInputState;
  dispatch: (action: InputAction) => void;
  /** The route's recipient. */
  initTarget: string;
  /**
   * Narrows the search for card accounts, unless the account is a Ledger.
   */
  initialBlockchain?: Blockchain;
  /** The state's target can be paid. */
  hasRecipient: boolean;
  isActive: boolean;
  /**
   * Called for a press on the closed line and also when the field itself gains focus, so it can
   * arrive while the section is already active.
   */
  onInputFocus: (section: SelectedInput) => void;
  onInputSubmit: () => void;
  onQRCodeRead: (text: string) => void;
  onSearchItemSelected: (item: AddressSearchItem) => void;
  onCardAccountSelected: (recipient: CardRecipient) => void;
}

/** The recipient's section: one line, or the field while it is being edited. */
export function SimpleTransferAddress(props: AddressProps) {
  const { account, state, dispatch, initTarget, initialBlockchain, hasRecipient, isActive } = props;
  const { onInputFocus, onInputSubmit, onQRCodeRead, onSearchItemSelected, onCardAccountSelected } = props;
  const theme = useTheme();
  const network = useNetwork();
  const { navigateScanner, navigateAddressBook } = useTypedNavigation();

  // A recipient that the user didn't enter goes by a name, if it has one.
  const isTheRoutes = state.addressType === 'ton' && state.input === initTarget && !state.domain;
  // Null stands for no lookup. The hook itself can't be skipped, as hooks must run in the same
  // order on each render.
  const contact = useContact(isTheRoutes ? initTarget : null);
  // Read on each render, but used below only while the field still holds the route's recipient.
  const known = useKnownWallets(network.isTestnet).get(addressKey(initTarget, network));
  // A known wallet takes precedence over a contact. Once the user edits the text, `isTheRoutes`
  // turns false and the name disappears.
  const name = isTheRoutes ? (known ?? contact)?.name : undefined;

  // Both fallbacks lead to an empty list, so the search below can run before there are any
  // accounts.
  const { accounts = [] } = useNuvelaAccounts(account.address) ?? {};
  // A Ledger account is held to TON even when the route names another chain.
  const chain = account.isLedger ? 'ton' : initialBlockchain;
  // Searches by the text in the field rather than by `target`, so a partly typed entry can match.
  // A match also keeps the field from being flagged as unknown.
  const cardRecipients = searchCardRecipients(accounts, network, state.input, chain);

  const field = useRef<ATextInputRef>(null);
  // Runs after the commit, when the field is no longer hidden. The ref is already set, because the
  // field is mounted in the closed form too. Closing the section doesn't blur anything from here.
  useEffect(() => {
    if (isActive) field.current?.focus();
  }, [isActive]);
  const open = () => onInputFocus(SelectedInput.ADDRESS);
  // One element serves both the closed line and the field, so the two show the same avatar.
  const avatar = <RecipientAvatar target={state.target} sender={account.address} size={46} />;

  return (
    <>
      {isActive ? null : (
        <Press role="button" onPress={open}>
          <SectionCard style={styles.row}>
            {avatar}
            <View style={styles.texts}>
              <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{t('common.recipient')}</Text>
              <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>
                {shortTarget(state.target) || '...'}
              </Text>
            </View>
            <Icon name="chevronRight" size={16} color={theme.iconPrimary} />
          </SectionCard>
        </Press>
      )}
      {/* It stays while the section is closed: a text may still be on its way, or a name being looked up. */}
      <View style={!isActive && styles.hidden} {...outOfReach(!isActive)}>
        <SectionCard style={styles.row}>
          {avatar}
          <AddressDomainInput
            ref={field}
            state={state}
            dispatch={dispatch}
            name={name}
            isUnknown={!hasRecipient && cardRecipients.length === 0}
            onFocus={open}
            onSubmit={onInputSubmit}
            onScan={() => navigateScanner({ callback: onQRCodeRead })}
            onAddressBook={() =>
              navigateAddressBook({ account: account.addressString, onSelected: onSearchItemSelected })
            }
          />
        </SectionCard>
        <NuvelaAccountsSearch owner={account.address} recipients={cardRecipients} onSelect={onCardAccountSelected} />
      </View>
    </>
  );
}

/**
 * `hidden` collapses the field without unmounting it. The clipping matters, since children would
 * otherwise be laid out beyond the zero height.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
  hidden: { height: 0, opacity: 0, overflow: 'hidden' },
});
