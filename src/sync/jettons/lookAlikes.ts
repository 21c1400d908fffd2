/**
 * After each Latin letter, the signs that pass for it: of other scripts, small capitals, letters with a stroke. Most are
 * Unicode's own (confusables.txt).
 */
const signs = [
  'aАаΑαɑᴀᎪꓮ⍺ᗅ𖽀𐊠⍶',
  'bВвΒβЬьʙᏴꓐƄᏏᑲᖯꞴᗷ𐊂𐊡𐌁ɓᑳƃƂƀҍҌѣѢ',
  'cСсΣςᴄᏟꓚ¢ⲥꮯ𐐽🝌𑣲𑣩Ⲥ𐊢𐌂𐐕𐔜ȼ₡🅮ҫҪ',
  'dԀԁĐđᴅᎠꓓᏧᑯꓒᗞᗪɗɖƌÐƉ₫',
  'eЕеЄєҽΕεᴇᎬꓰ€℮ꬲ⋿ⴹ𑢦𑢮𐊆ɇɆҿ',
  'fϜƒꜰꓝꬵꞙẝք𝈓Ꞙᖴ𑣂𑢢𐊇𐊥𐔥Ƒᵮ',
  'gԌԍɡɢᏀꓖᶃƍցᏳɠǥǤ',
  'hНнҺһΗʜհᎻꓧᏂⲎᕼ𐋏ɦꚕᏲⱧҢħћĦӉӇ',
  'iІіӀӏΙιıɪᎥꓲlLʟŁłᏞꓡ1|⍳ɩꙇꭵ𑣃⍸ɨᵻᵼ\u05c0∣⏽│\u0661\u06f1𐌠ƖǀⲒ\u05d5\u05df\u0627\u07caⵏᛁ𖼨𐊊𐌉𝈪Ⳑᒪ𖼖𑢣𑢲𐐛𐔦ɭƗƚɫ\u0673',
  'jЈјͿϳᴊᎫꓙꞲᒍɉɈ',
  'kКкΚκᴋᏦꓗⲔᛕ𐔘ƙⱩҚ₭ꝀҞ',
  'mМмΜᴍᎷꓟϺⲘᗰᛖ𐊰𐌑Ӎ',
  'nпΝηɴոꓠռⲚ𐔓𐆎ɳƞƝᵰ',
  'oОоΟοσØøᴏՕօꓳ0०੦૦௦౦೦൦๐໐၀\u0665\u06f5ᴑꬽⲟჿ\u05e1\u0647\u06be\u06c1\u06d5ഠဝ𐓪𑣈𑣗𐐬\u07c0০୦〇𑓐𑣠Ⲟⵔዐଠ𐓂𑢵𐊒𐊫𐐄𐔖\u06ffꬾⵁɵꝋөѳꮎꮻ⊖⊝⍬𝈚🜔ƟꝊθΘӨѲⴱᎾᏫꭴတ◯○⊙',
  'pРрΡρᴘᏢꓑ⍴ⲣⲢᑭ𐊕ƥᵽ',
  'qԚԛգզⵕʠ',
  'rгʀᎡꓣꭇꭈᴦⲅꮁ𝈖ƦᏒ𐒴ᖇ𖼵ɽɼɍғᵲ',
  'sЅѕꜱՏᏚꓢ$ƽꮪ𑣁𐑈Ꮥ𖼺𐊖𐐠ʂᵴ',
  'tТтΤτŦŧᴛᎢꓔ₮⊤⟙🝨Ⲧ𖼊𑢼𐊗𐊱𐌕ƭ⍡ȾƮҬᵵ†┬丅ㄒƬʈ',
  'uՍսυɄʉᴜꓴꞟꭎꭒʋ𐓶𑣘∪⋃ሀ𐓎ᑌ𖽂𑢸ᵾꮜᏌ',
  'vѴѵνᴠᏙꓦ∨⋁\u05d8𑜆ꮩ𑣀𝈍\u0667\u06f7ⴸᐯꛟ𖼈𑢠𐔝𐆗🜈',
  'wԜԝωᴡᎳꓪɯѡա𑜊𑜎𑜏ꮃ𑣯𑣦Ꮤѽ𑓅₩ꝡ',
  'xХхΧχꓫ᙮×⤫⤬⨯ᕁᕽ᙭╳𐌢𑣬ꞳⲬⵝᚷ𐊐𐊴𐌗𐔧⨰Ҳ𐆖',
  'yУуҮүΥʏᎩꓬɣᶌỿꭚγყ𑣜ⲨᎽ𖽃𑢤𐊲ƴɏұ¥ɎҰ',
  'zΖᴢᏃꓜꮓ𑣄𐋵𑣥𑢩ʐƶƵȥȤᵶ',
];
const latin = new Map(signs.flatMap(([letter, ...others]) => others.map((sign) => [sign, letter] as const)));
// White capitals on dark discs and squares, which have no plain form in Unicode.
for (const first of [0x1f150, 0x1f170]) {
  for (const [at, letter] of [...'abcdefghijklmnopqrstuvwxyz'].entries()) {
    latin.set(String.fromCodePoint(first + at), latin.get(letter) ?? letter);
  }
}

/** How a word looks at a glance: the same for all that a reader would take for one another. Empty for mere ornament. */
export const lookOf = (word: string): string =>
  word
    // The one in front only says that a ticker follows.
    .replace(/^\$/, '')
    // Takes marks off their letters, and makes plain ones of wide, round and bold forms.
    .normalize('NFKD')
    .replace(/./gu, (sign) => latin.get(sign) ?? latin.get(sign.toUpperCase()) ?? sign.toLowerCase())
    .replace(/[^\p{L}\p{N}]/gu, '');

/** A word with each digit as an "o", and without what is no letter. */
const zerosIn = (word: string) => lookOf(word.replace(/\p{N}/gu, '0').replace(/[^\p{L}0◯○]|\p{Lm}/gu, ''));

/** Whether a word reads as digits of the amount before it. */
export const looksLikeDigits = (word: string): boolean => /^o+$/.test(zerosIn(word));

/** Also as "000$", with letters for the zeros, as "$US", and as "р." for roubles. */
const looksLikeMoney = (word: string) =>
  /^(?:р\.?|p\.)$/.test(word) || (/[\p{Sc}💲]/u.test(word) && /^(?:o*|us)$/.test(zerosIn(word)));

/** Signs that may be letters, and at an end of a word mere ornament, as in "USDT™". Those of currencies come last. */
const ornaments = [
  /^[\p{Lm}\p{No}\p{So}\p{Sk}\p{Sm}\p{P}\p{M}]+|[\p{Lm}\p{No}\p{So}\p{Sk}\p{Sm}\p{P}\p{M}]+$/gu,
  /^[\p{Lm}\p{No}\p{S}\p{P}\p{M}]+|[\p{Lm}\p{No}\p{S}\p{P}\p{M}]+$/gu,
];

/** Dollars, euros, roubles and hryvnias as people write them behind a number, in the app's languages. */
const money = `
  dollar dollars dólar dólares dollaro dollari доллар доллара доллары долларов долл долар долара долари доларів дол
  баксов баксів euro euros d'euros евро євро
  ruble rubles rouble roubles rublo rublos rubli Rubel рубль рубля рубли рублей рублі рублів руб
  hryvnia hryvnias grivna grivnas grivnia grivnias grivnie Hrywnja Hrywen Griwna UAH
  гривна гривны гривен гривня гривні гривень грн
`;
/** Rubies, and a name: only a capital "I" among small letters makes them pass for roubles. "RPH" is no "грн" in capitals. */
const notMoney = /^(?:[Rr]ubi(?:es|os?)|RUBI(?:ES|OS?)|RPH)$/;

/** Those in which the app writes what something is worth, and what the best known are called. */
const currencies = new Set(
  ['USD', 'US$', 'EUR', 'RUB', 'GBP', 'CHF', 'CNY', 'KRW', 'IDR', 'INR', 'JPY']
    .concat(['US dollar', 'US dollars', ...money.trim().split(/\s+/)])
    // Only the small "г" looks like an "r".
    .flatMap((word) => [word, word.toUpperCase()])
    .map(lookOf),
);

/** Whether a word passes for one of these tickers, which are looks, also behind zeros, or for money itself. */
export function passesFor(word: string, tickers: ReadonlySet<string>): boolean {
  if (looksLikeMoney(word)) return true;
  const isMoney = !notMoney.test(word.normalize('NFD').replace(/\P{L}/gu, ''));
  // Honest wrappers put a single letter O in front, as others do a W.
  const zeros = /^\p{N}/u.test(word) ? /^o+/ : /^oo+/;
  return [...new Set([word, ...ornaments.map((ends) => word.replace(ends, ''))])]
    .map(lookOf)
    .flatMap((look) => [look, look.replace(zeros, '')])
    .some((look) => tickers.has(look) || (isMoney && currencies.has(look)));
}

/** Whether a symbol does, or one of its words. */
export const bearsTicker = (symbol: string, tickers: ReadonlySet<string>): boolean =>
  [...new Set([symbol, ...symbol.split(/[\s,;!?]+/)])].some((word) => passesFor(word, tickers));
