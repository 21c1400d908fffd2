/*
 * Answers a chat message by looking for known words in it, and falls back to a greeting that names
 * them. Answers are Markdown mixed with small tags for stickers, buttons and transactions, all
 * written through one helper that keeps values from breaking the markup. Nothing is remembered
 * between messages: an answer depends on the text, the user's profile and events, and fixed
 * wording.
 */
import { isoTime } from '../card/answers';
import type { CardEvent, User } from '../card/users';
import { appOrigin } from '../hosts';

const stickers = 'hello cry dead dunno good kiss loading lol mad money not_bad rude stake'.split(' ');

/** The markup has no escapes, so a value loses what would end it or its tag. */
function tag(name: string, attributes: Record<string, string | undefined>): string {
  // Undefined attributes are left out, so callers can pass optional fields such as a merchant as
  // they are. An empty text stays.
  const given = Object.entries(attributes).filter(([, value]) => value !== undefined);
  return `<${name} ${given.map(([key, value]) => `${key}="${value!.replace(/["<>]/g, '')}"`).join(' ')} />`;
}

const sticker = (name: string) => tag('sticker', { name: `veskar_${name}` });

/**
 * The lowercased value of a chip is a word that `byWord` knows: "Links" gives "links".
 */
const chips = (...titles: string[]) =>
  `<chips>${titles.map((title) => tag('chip', { value: title.toLowerCase(), title })).join('')}</chips>`;

const card = ({ id, category, amount, currency, merchant, merchantCategory, time }: CardEvent) =>
  tag('tx', {
    type: 'nuvela',
    id,
    category,
    amount,
    currency,
    merchant,
    merchantCategory,
    title: category === 'DEPOSIT' ? 'Top up' : undefined,
    date: isoTime(time),
  });

function spending({ events }: User): string {
  if (events.length === 0) return `${sticker('dunno')}\nYour cards have **no payments** yet.\n${chips('Links')}`;
  const purchases = events.filter(({ category }) => category === 'PURCHASE');
  const cents = new Map<string, number>();
  for (const { currency, amount } of purchases) {
    // Sums whole cents for each currency, since decimal fractions drift when added: "0.10" and
    // "0.20" make 10 + 20 = 30, shown as 0.30.
    cents.set(currency, (cents.get(currency) ?? 0) + Math.round(Number(amount) * 100));
  }
  const sums = [...cents].map(([currency, sum]) => `**${(sum / 100).toFixed(2)} ${currency}**`).join(' and ');
  // Events are kept newest first, so the first three are the latest. They can be of any category,
  // unlike the sums, which count purchases alone.
  return [
    '## Your spending',
    purchases.length > 0
      ? `You made **${purchases.length} purchases**, for ${sums} in all.`
      : 'You bought nothing yet.',
    'This is what happened last:',
    ...events.slice(0, 3).map(card),
    chips('Stickers', 'Links'),
  ].join('\n');
}

const links = () =>
  [
    'Amounts are shown in the currency that you choose:',
    tag('nav', { route: 'Currency', title: 'Primary currency' }),
    'And this page tells more of the cards.',
    tag('button', { url: `${appOrigin('service')}/about/cards`, title: 'About the cards', icon: 'external' }),
  ].join('\n');

const tips = [
  ['Pay yourself first', 'Put something aside on the day the money comes, and spend only what is left.'],
  ['Give each account a job', 'One for groceries and one for travel tell you at a glance what is still there.'],
  ['Set limits', 'A daily limit makes a lost card a small trouble, and a long evening too.'],
  ['Look back once a week', 'Five minutes with your history find the subscription that you forgot.'],
  ['Sleep on large purchases', 'What you still want the next morning is more often worth its price.'],
];

/**
 * Six months of seven lines each and a closing one make 43 lines.
 */
const long = () =>
  ['January', 'February', 'March', 'April', 'May', 'June']
    .flatMap((month) => [`## ${month}`, ...tips.map(([title, text]) => `**${title}.** ${text}`), ''])
    .concat('That is half a year of good habits.')
    .join('\n');

/**
 * The order decides when a message holds several of these words: "links and spending" gets the
 * spending.
 */
const byWord: [string, (user: User) => string][] = [
  ['spending', spending],
  ['stickers', () => `These are all my faces:\n${stickers.map(sticker).join('\n')}`],
  ['links', links],
  ['long', long],
];

/** The assistant of the local network goes by words. */
export function answerTo(message: string, user: User): string {
  // Compares whole words without case or punctuation: "Spending?" matches, "overspending" does
  // not.
  const words = message.toLowerCase().split(/\W+/);
  const [, answer] = byWord.find(([word]) => words.includes(word)) ?? [];
  if (answer) return answer(user);
  return `Hello, ${user.profile.firstName}! I only stand in for the real assistant, but there are **four things** that I do well.
${chips('Spending', 'Stickers', 'Links', 'Long')}`;
}
