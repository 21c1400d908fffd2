/*
 * Draws a wallet's accounts and prepaid cards as two sections, or a note in their place. The
 * parent reads the list, the hidden ids, the invite and the status, and decides which parts
 * appear; each section then works out its own total and rows. Hiding a row calls `mark`, which
 * changes the stored ids, and the next draw filters the record out. Nothing is drawn while the
 * list is unknown.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { logos } from '@/core/money/logos';
import { useNetwork } from '@/core/network';
import { useLockAppWithAuthState } from '@/core/preferences/appLock';
import { t } from '@/i18n/t';
import { reduceNuvelaBalances, reducePrepaidBalances, useNuvelaPrices } from '@/sync/balances/cardBalance';
import type { GeneralNuvelaAccount, NuvelaPrepaidCard as PrepaidCard } from '@/sync/card/cardRecords';
import { useFavoriteNuvelaAccount } from '@/sync/card/favoriteNuvelaAccount';
import { useIsNuvelaInvited } from '@/sync/card/useIsNuvelaInvited';
import { NuvelaUserState, useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import { hasAccounts, useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { usePrice } from '@/sync/prices/prices';
import { SwipeIcon } from '@/ui/assets/SwipeIcon';
import { Press } from '@/ui/components/Press';
import { CollapsibleCards } from '@/ui/sections/CollapsibleCards';
import { SectionFace } from '@/ui/sections/SectionFace';
import { SectionTotal } from '@/ui/sections/SectionTotal';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useOpenCardPage } from '../../data/openCardPage';
import { useReadiness } from '../../data/readiness';
import { useNuvelaHiddenAccounts, useNuvelaHiddenPrepaidCards } from '../data/hiddenLists';
import type { Holder } from '../data/holder';
import { MASK } from './NuvelaAccountCard';
import { accountRowHeight, NuvelaAccountItem, NuvelaItemContentType } from './NuvelaAccountItem';
import { NuvelaPrepaidCard, PREPAID_ROW_HEIGHT } from './NuvelaPrepaidCard';

/**
 * Made once for the module, like the icon below, so that rows get the same object on every draw.
 */
const balance = { type: NuvelaItemContentType.BALANCE };
const hideIcon = <SwipeIcon name="hide" />;

/** The accounts and prepaid cards that the user hasn't hidden. */
export const NuvelaProductComponent = memo(function NuvelaProduct({ owner, isLedger }: Holder) {
  const list = useNuvelaAccounts(owner);
  const [hiddenAccounts, markAccount] = useNuvelaHiddenAccounts(owner);
  const [hiddenCards, markPrepaidCard] = useNuvelaHiddenPrepaidCards(owner);

  // Drops the hidden ids: accounts a and b with b hidden leave a. An unknown list gives an empty
  // array, which is why the emptiness of `accounts` alone can't tell "none" from "not known yet".
  const accounts = list?.accounts.filter(({ id }) => !hiddenAccounts.includes(id)) ?? [];
  const cards = list?.prepaidCards?.filter(({ id }) => !hiddenCards.includes(id)) ?? [];
  const holder = { owner, isLedger };
  const theme = useTheme();
  // The note asks for an explicit `false` here. An invite that hasn't arrived is undefined and
  // doesn't bring it up.
  const invite = useIsNuvelaInvited(owner, useNetwork().isTestnet);
  const state = useNuvelaAccountStatus(owner)?.state;
  // False also while the status is unknown. The accounts section therefore asks for `!!state` as
  // well before it appears with no rows; without that, its button would flash up before a
  // signed-out user's status arrives.
  const isSignedOut = state === NuvelaUserState.NeedEnrollment;
  // Judged by the whole list and not by what hiding leaves, so a user who has hidden every account
  // isn't told that there are none. False until the list is known.
  const lacksAccounts = !!list && !hasAccounts(list);
  return (
    <>
      {lacksAccounts && isSignedOut && invite?.allowed === false ? (
        <Text style={[Typography.regular15_20, styles.note, { color: theme.textSecondary }]}>
          {t('products.nuvela.accounts.unavailable')}
        </Text>
      ) : null}
      {accounts.length > 0 || (lacksAccounts && !!state && !isSignedOut) ? (
        <NuvelaAccounts {...holder} accounts={accounts} mark={markAccount} />
      ) : null}
      {cards.length > 0 ? <NuvelaCards {...holder} cards={cards} mark={markPrepaidCard} /> : null}
    </>
  );
});

interface PartProps extends Holder {
  /**
   * True adds the id to the hidden ones and false takes it off. Both sections here only ever hide.
   */
  mark: (id: string, hide: boolean) => void;
}

/**
 * `accounts` may be empty: a user past the enrolment who has none still gets the section, for the
 * sake of its button. What remains in `holder` is the owner and `isLedger`, passed on to each row.
 */
function NuvelaAccounts({ accounts, mark, ...holder }: PartProps & { accounts: GeneralNuvelaAccount[] }) {
  const theme = useTheme();
  // May be unset. The row's check also wants it truthy, since otherwise an account without an
  // address could match a missing favourite.
  const [favorite] = useFavoriteNuvelaAccount(holder.owner);
  const status = useNuvelaAccountStatus(holder.owner);
  const openPage = useOpenCardPage(holder.isLedger);
  // With the web app connected, a status that is still unknown counts as ready, so a press at that
  // moment opens the web app. Only a known `need-enrollment` or a missing connection leads away
  // from it.
  const isReady = useReadiness(holder.owner).forActions;
  // Sums the visible accounts only, so hiding one lowers the total. The face gets undefined in its
  // place until the status has arrived.
  const total = reduceNuvelaBalances(accounts, useNuvelaPrices(holder.owner));
  const hide = ({ id }: GeneralNuvelaAccount) => mark(id, true);

  const title = t('products.nuvela.accounts.title');
  return (
    <CollapsibleCards
      title={title}
      items={accounts.map((account) => ({ account, height: accountRowHeight(account) }))}
      renderItem={({ account }) => (
        <NuvelaAccountItem
          key={account.id}
          {...holder}
          account={account}
          content={balance}
          cardsClickable
          isFavorite={account.address === favorite && !!favorite}
          rightAction={hide}
          rightActionIcon={hideIcon}
          rightActionLabel="common.hideWithName"
        />
      )}
      renderFace={() => <Face title={title} end={<Total amount={status ? total : undefined} />} />}
      theme={theme}
      alwaysExpanded
      limitConfig={{ maxItems: 4, fullList: { type: 'nuvela-accounts', isLedger: holder.isLedger } }}
      action={
        <Press role="button" onPress={() => openPage({ type: 'create' }, { isReady })}>
          <Text style={[Typography.medium15_20, { color: theme.accent }]}>{t('products.nuvela.accounts.addNew')}</Text>
        </Press>
      }
    />
  );
}

/**
 * Has no empty case of its own, as the parent draws it with at least one card. Rows share one
 * height here, while those of accounts are measured one by one.
 */
function NuvelaCards({ cards, mark, ...holder }: PartProps & { cards: PrepaidCard[] }) {
  const theme = useTheme();
  const [ton] = usePrice();
  const [isLocked] = useLockAppWithAuthState();
  const hide = ({ id }: PrepaidCard) => mark(id, true);

  const title = t('products.nuvela.accounts.prepaidTitle');
  const total = isLocked ? (
    <Total amount={reducePrepaidBalances(cards, ton.price.rates)} priceUSD={1} />
  ) : (
    <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>{MASK}</Text>
  );
  return (
    <CollapsibleCards
      title={title}
      items={cards}
      itemHeight={PREPAID_ROW_HEIGHT}
      renderItem={(card) => (
        <NuvelaPrepaidCard
          key={card.id}
          {...holder}
          card={card}
          rightAction={hide}
          rightActionIcon={hideIcon}
          rightActionLabel="common.hideWithName"
        />
      )}
      renderFace={() => <Face title={title} end={total} />}
      theme={theme}
      limitConfig={{ maxItems: 4, fullList: { type: 'nuvela-cards', isLedger: holder.isLedger } }}
    />
  );
}

/**
 * A component and not a plain function, because it calls a hook: `renderFace` returns it as an
 * element, so `useTheme` runs in its own draw.
 */
const Face = ({ title, end }: { title: string; end: ReactNode }) => (
  <SectionFace theme={useTheme()} picture={logos.Img_NuvelaAccounts} title={title} end={end} />
);

/**
 * Undefined and zero differ: undefined still draws `SectionTotal`, without an amount, while `0n`
 * is falsy and draws nothing. So an empty section has no total beside its title.
 */
const Total = ({ amount, priceUSD }: { amount: bigint | undefined; priceUSD?: number }) =>
  amount === undefined || amount ? <SectionTotal amount={amount} priceUSD={priceUSD} /> : null;

const styles = StyleSheet.create({ note: { ...centredText, marginHorizontal: 16 } });
