/**
 * Rates how much a text reads like an advertisement. Two tables, English and Russian, map
 * lower-case keywords to weights; `spamScore` adds up the hits from both, and
 * `matchesWeightedKeywords` compares the sum with the limit. An empty or missing text never
 * matches.
 */
type Keywords = ReadonlyMap<string, number>;

/**
 * Trimming lets the lists below wrap over several lines.
 */
const weigh = (weight: number, keywords: string) =>
  keywords.split(',').map((keyword) => [keyword.trim(), weight] as const);

export const SPAM_KEYWORDS_EN: Keywords = new Map([
  ...weigh(70, 'https://, http://, tg., t.me, www.'),
  ...weigh(50, '.net, .com, .org, .io, .xyz, _bot'),
  ...weigh(30, 'has won, have won, has been selected'),
  ...weigh(20, '//'),
  ...weigh(
    10,
    `airdrop, net, com, org, io, xyz, www, free, giveaway, claim, claiming, claimable, won, win, winner, winning, lottery,
    prize, reward, bonus, promo, promotion, promotional, event, eventful, pick it up, pickup, participate, participation,
    your wallet, click, collect, verification, verify, verified, earn, earning, earnings, profit, profitable,
    profitability, income, incomes, investment, investments, investing, investor, invest, telegram, bot, bots, awards`,
  ),
]);

/**
 * With 10 for each keyword, Russian words alone need ten hits to reach the limit.
 */
export const SPAM_KEYWORDS_RU: Keywords = new Map(
  weigh(
    10,
    `розыгрыш, бесплатно, подарок, получить, получите, получил, получила, получили, победитель, победительница,
    победители, победительницы, победила, победил, приз, награда, бонус, промо, промоакция, промоакции, мероприятие,
    мероприятия, выиграл, выиграла, выйграла, выиграли, выйграли, выигрыш, выйгрыш, лотерея, участвуй, участвовать,
    участие, ваш кошелек, клик, собрать, проверка, проверьте, проверено, заработать, заработок, заработки, прибыль,
    прибыльный, прибыльность, доход, доходы, инвестиция, инвестиции, инвестирование, инвестор, инвестировать, телеграм,
    бот`,
  ),
);

const SPAM_SCORE = 100;

/** A keyword counts for each word that it is a part of. One of several words counts once. */
export function spamScore(text: string): number {
  // The text is lowered but the keywords aren't, so one with a capital letter would never match.
  const whole = text.toLowerCase();
  // Punctuation and tabs stay inside a word, so `free,free` counts once.
  const words = whole.split(/[ \n\r]/);
  let score = 0;
  for (const [keyword, weight] of [...SPAM_KEYWORDS_EN, ...SPAM_KEYWORDS_RU]) {
    if (!whole.includes(keyword)) continue;
    // A phrase with a space can't be found within a single word, hence its flat count of 1.
    score += weight * (keyword.includes(' ') ? 1 : words.filter((word) => word.includes(keyword)).length);
  }
  return score;
}

export const matchesWeightedKeywords = (text: string | null | undefined): boolean =>
  !!text && spamScore(text) >= SPAM_SCORE;
