/*
 * Lists the products that are both in the owner's account list and marked as hidden, in one
 * section for accounts and one for prepaid cards. The marks hold only ids, so the records are
 * found by filtering the full list. Swiping a row clears its mark, and the row leaves its section
 * once the hook returns the shorter list.
 */
import { memo } from 'react';
import { t } from '@/i18n/t';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { SwipeIcon } from '@/ui/assets/SwipeIcon';
import { HiddenSection } from '@/ui/sections/HiddenSection';
import { useNuvelaHiddenAccounts, useNuvelaHiddenPrepaidCards } from '../data/hiddenLists';
import type { Holder } from '../data/holder';
import { accountRowHeight, NuvelaAccountItem, NuvelaItemContentType } from './NuvelaAccountItem';
import { NuvelaPrepaidCard, PREPAID_ROW_HEIGHT } from './NuvelaPrepaidCard';

const balance = { type: NuvelaItemContentType.BALANCE };
const showIcon = <SwipeIcon name="show" />;

/** The accounts and prepaid cards that the user has hidden, and the way to show them again. */
export const NuvelaHiddenProductComponent = memo(function NuvelaHiddenProduct({ owner, isLedger }: Holder) {
  const list = useNuvelaAccounts(owner);
  const [hiddenAccounts, markAccount] = useNuvelaHiddenAccounts(owner);
  const [hiddenCards, markPrepaidCard] = useNuvelaHiddenPrepaidCards(owner);
  // False takes the hidden mark away. The rows hand over their whole record, of which only the id
  // is needed.
  const showAccount = ({ id }: { id: string }) => markAccount(id, false);
  const showCard = ({ id }: { id: string }) => markPrepaidCard(id, false);

  // Rows keep the order of the full list, not that in which they were hidden. A hidden id that the
  // list no longer has makes no row, and until the list is there both arrays are empty.
  const accounts = list?.accounts.filter(({ id }) => hiddenAccounts.includes(id)) ?? [];
  const cards = list?.prepaidCards?.filter(({ id }) => hiddenCards.includes(id)) ?? [];
  // `as const` keeps the label a literal translation key instead of a plain string.
  const row = { owner, isLedger, rightActionIcon: showIcon, rightActionLabel: 'common.showWithName' as const };
  // An empty section is left out with its title. Accounts carry a height each, as a vesting row is
  // lower than the others, while prepaid rows share one. Only the cards' section is limited, to 4
  // items, with a full list to open for the rest.
  return (
    <>
      {accounts.length > 0 ? (
        <HiddenSection
          title={t('products.nuvela.accounts.hiddenAccounts')}
          items={accounts.map((account) => ({ account, height: accountRowHeight(account) }))}
          renderItem={({ account }) => (
            <NuvelaAccountItem
              key={account.id}
              {...row}
              account={account}
              content={balance}
              cardsClickable
              rightAction={showAccount}
            />
          )}
        />
      ) : null}
      {cards.length > 0 ? (
        <HiddenSection
          title={t('products.nuvela.accounts.hiddenCards')}
          items={cards}
          itemHeight={PREPAID_ROW_HEIGHT}
          renderItem={(card) => <NuvelaPrepaidCard key={card.id} {...row} card={card} rightAction={showCard} />}
          limitConfig={{ maxItems: 4, fullList: { type: 'nuvela-cards', isLedger } }}
        />
      ) : null}
    </>
  );
});
