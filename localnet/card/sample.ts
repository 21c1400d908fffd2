/*
 * Fills a user with accounts, prepaid cards and a history of payments to look at. The accounts
 * come first, since the payments refer to the main account and its two cards. Events that exist by
 * then are moved into the past, and the sample payments are added after them, oldest first.
 */
import { hasMachine } from '../solana/machine';
import type { World } from '../world';
import { newCard, openAccount } from './accounts';
import { addEvent, type CardEvent, tell, type User } from './users';

const HOUR = 3600;

const habits: [merchant: string, merchantCategory: string, amount: string, category?: CardEvent['category']][] = [
  ['Corner Bakery', 'restaurants', '4.80'],
  ['Green Basket', 'groceries', '37.15'],
  ['City Tram', 'transport', '2.90'],
  ['Paper & Ink', 'shopping', '18.00'],
  ['Lantern Cinema', 'entertainment', '11.50'],
  ['Paper & Ink', 'purchase_reversal', '6.00', 'PURCHASE_REVERSAL'],
  ['Noodle House', 'restaurants', '14.20'],
  ['Cash machine', 'withdrawal', '20.00', 'WITHDRAWAL'],
];

/** Four accounts worth 220 dollars, three prepaid cards, and a month of payments: more than one page of them. */
export function giveSample(world: World, user: User): void {
  const { phone, email } = user.profile;
  const sent = {
    status: 'DELIVERED',
    countryCode: 'DE',
    address: 'Harbour Street 12',
    deliveryMethod: 'POST',
  } as const;
  const delivery = { id: 'delivery', ...sent, phone, email };
  const cards = [
    { lastFourDigits: '4821', delivery },
    { lastFourDigits: '7305', provider: 'meridian', schema: 'mc', design: 'BLACK_WAVES' },
  ] as const;
  const main = openAccount(world, user, { ticker: 'USDT', balance: 120_000_000n, cards: [...cards] });
  openAccount(world, user, { ticker: 'TON', balance: 8_000_000_000n });
  // Without a Solana address, or where hasMachine is false, the user gets three accounts instead
  // of four.
  if (hasMachine && user.solanaAddress) {
    openAccount(world, user, { ticker: 'USDC', name: 'Travel', balance: 30_000_000n });
  }
  openAccount(world, user, { ticker: 'USDT', type: 'vesting', balance: 50_000_000n });

  user.prepaidCards.push(
    { ...newCard(world, { lastFourDigits: '1190', delivery }), fiatBalance: '25.50' },
    { ...newCard(world, { lastFourDigits: '6452', provider: 'meridian', fiatCurrency: 'USD' }), fiatBalance: '40' },
    { ...newCard(world, { lastFourDigits: '9037', schema: 'mc', design: 'DOGS' }), fiatBalance: '10' },
  );
  tell(user, 'prepaid_transaction');

  // 31 days are 744 hours, and the oldest payment below lies 706 hours back, so what was there
  // already stays older than the sample.
  for (const event of user.events) event.time -= 31 * 24 * HOUR;
  // Counting down adds the oldest first: index 47 is 1 + 15 * 47 = 706 hours ago, index 0 one hour
  // ago.
  for (let index = 47; index >= 0; index--) {
    const [merchant, merchantCategory, amount, category = 'PURCHASE'] = habits[index % habits.length]!;
    // Indexes 4, 16, 28 and 40 go to the second card, the other 44 to the first.
    const cardId = main.cards[index % 12 === 4 ? 1 : 0]!.id;
    const event = { accountId: main.id, cardId, category, amount, currency: 'EUR', merchant, merchantCategory };
    addEvent(world, user, event, world.now() - (1 + 15 * index) * HOUR);
  }
}
