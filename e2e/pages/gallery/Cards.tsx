/*
 * Shows the accounts and cards of the card service in the forms they take in lists: small and
 * large cards, rows at home, rows to pick from, and prepaid cards. The records are built at module
 * level from a few cards and a helper, each one chosen for a case such as a long name, a missing
 * field or an odd balance. The samples sit under a jotai Provider whose store comes from
 * useOneWallet, so atoms read below it belong to that wallet and not to the rest of the gallery.
 * The app lock switch is on the page because locking can be turned on and off while the rows are
 * in view.
 */
import { Provider } from 'jotai';
import { useState } from 'react';
import { useLockAppWithAuthState } from '@/core/preferences/appLock';
import { NuvelaAccountCard } from '@/screens/card/accounts/components/NuvelaAccountCard';
import { NuvelaAccountItem } from '@/screens/card/accounts/components/NuvelaAccountItem';
import { NuvelaPrepaidCard } from '@/screens/card/accounts/components/NuvelaPrepaidCard';
import type { GeneralNuvelaAccount, NuvelaPrepaidCard as PrepaidCard } from '@/sync/card/cardRecords';
import { SwipeIcon } from '@/ui/assets/SwipeIcon';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';
import { walletAddress as owner, useOneWallet } from './useOneWallet';

/**
 * Each card leaves out something different: the second has no provider, and the last has nothing
 * but an id. Other records pick from this list by position, so a change of order changes which
 * cards they show.
 */
const cards = [
  { id: '1', provider: 'dadodovud-avive', schema: 'visa', lastFourDigits: '4821' },
  { id: '2', schema: 'mc', lastFourDigits: '0937' },
  { id: '3', design: 'DOGS', schema: 'visa', lastFourDigits: '5560' },
  { id: '4' },
];

/**
 * Balances are whole numbers in the smallest unit, kept as strings: '120500000' with 6 decimals is
 * 120.5 USDT, and '8000000000' with 9 is 8 TON. The extra fields are spread last, so they can
 * replace a default such as the contract. The cast is needed because the record holds only some of
 * the fields of an account.
 */
const account = (accountIndex: number, ticker: string, balance: string, more: object = {}) =>
  ({
    id: `account-${accountIndex}`,
    accountIndex,
    address: owner.toString(),
    network: 'ton-mainnet',
    contract: 'ton.card.v8',
    balance,
    cryptoCurrency: { ticker, decimals: ticker === 'TON' ? 9 : 6 },
    ...more,
  }) as GeneralNuvelaAccount;
const main = account(1, 'USDT', '120500000', { cards });
const coins = account(2, 'TON', '8000000000');
/**
 * With 6 decimals this is 987,654,321.012345, so the name and the amount both press for room in
 * the row.
 */
const long = account(3, 'USDC', '987654321012345', { name: 'A name that takes more than the row has', cards });
const priceless = account(4, 'DOGS', '1000000000000', { cards: cards.slice(0, 1) });
/**
 * Has the same index as main and therefore the same id, account-1. That is why the home list,
 * which shows both, takes the balance as its key; two rows there must not have equal balances.
 */
const trust = account(1, 'XAUT0', '1500000', { type: 'vesting' });
/**
 * Replaces the default contract with ton.card.v5 and has a zero balance. The slice takes just the
 * second card.
 */
const old = account(5, 'USDY', '0', { contract: 'ton.card.v5', cards: cards.slice(1, 2) });

/**
 * Covers a short amount, one with more decimals than usual, and one that isn't a number at all.
 * The last is built on the card that has only an id, so its schema and digits are missing too.
 */
const prepaid = [
  { ...cards[0], fiatBalance: '12.5', fiatCurrency: 'EUR' },
  { ...cards[2], fiatBalance: '1234567.891', fiatCurrency: 'SEK' },
  { ...cards[3], fiatBalance: 'abc', fiatCurrency: 'USD' },
] as PrepaidCard[];

const nothing = () => {};
const swipe = { rightAction: nothing, rightActionIcon: <SwipeIcon name="hide" /> };

/** The accounts and cards of the card service. */
export const Cards = () => (
  <Provider store={useOneWallet()}>
    <Samples />
  </Provider>
);

/**
 * Kept apart from Cards because a Provider serves only the components beneath it: hooks called in
 * Cards itself would read the outer store.
 */
function Samples() {
  const theme = useTheme();
  const [isLocked, setLocked] = useLockAppWithAuthState();
  // Holds the record itself, and a row counts as selected when it is the same object. This works
  // because main and coins are created once, at module level; records rebuilt on each render would
  // never match.
  const [picked, setPicked] = useState(main);
  return (
    <>
      <ItemSwitch title="App lock" value={isLocked} onChange={setLocked} />
      <Sample name="NuvelaAccountCard" row>
        {[true, false].flatMap((isLarge) =>
          cards.map((card) => (
            <NuvelaAccountCard key={`${card.id}${isLarge}`} card={card} theme={theme} isLarge={isLarge} />
          )),
        )}
      </Sample>
      <Sample name="NuvelaAccountItem at home">
        {[main, coins, long, priceless, trust].map((one) => (
          <NuvelaAccountItem
            key={one.balance}
            {...swipe}
            owner={owner}
            account={one}
            content={{ type: 'balance' }}
            cardsClickable
            isFavorite={one === main}
            onOpen={nothing}
          />
        ))}
      </Sample>
      <Sample name="NuvelaAccountItem to pick">
        {[main, coins].map((one) => (
          <NuvelaAccountItem
            key={one.id}
            owner={owner}
            account={one}
            content={{ type: 'select', isSelected: one === picked }}
            hideCardsIfEmpty
            addressDescription
            onOpen={() => setPicked(one)}
          />
        ))}
        {[trust, old].map((one) => (
          <NuvelaAccountItem
            key={one.id}
            owner={owner}
            account={one}
            content={{ type: 'navigation' }}
            onOpen={nothing}
            onWarningClick={nothing}
          />
        ))}
      </Sample>
      <Sample name="NuvelaPrepaidCard">
        {prepaid.map((card) => (
          <NuvelaPrepaidCard key={card.id} {...swipe} owner={owner} card={card} />
        ))}
      </Sample>
    </>
  );
}
