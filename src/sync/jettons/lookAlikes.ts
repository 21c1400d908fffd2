/** After each Latin letter, the signs that pass for it: of other scripts, small capitals, letters with a stroke. */
const signs = [
  'aАаΑαɑᴀᎪꓮ',
  'bВвΒβЬьʙᏴꓐ',
  'cСсϹϲᴄᏟꓚ¢',
  'dԀԁĐđᴅᎠꓓ',
  'eЕеЄєҽΕεᴇᎬꓰ€',
  'fϜƒꜰꓝ',
  'gԌԍɡɢᏀꓖ',
  'hНнҺһΗʜհᎻꓧ',
  'iІіӀӏΙιıɪᎥꓲlLʟŁłᏞꓡ1|',
  'jЈјͿϳᴊᎫꓙ',
  'kКкΚκᴋᏦꓗ',
  'mМмΜᴍᎷꓟ',
  'nпΝηɴոꓠ',
  'oОоΟοσØøᴏՕօꓳ0',
  'pРрΡρᴘᏢꓑ',
  'qԚԛ',
  'rгʀᎡꓣ',
  'sЅѕꜱՏᏚꓢ$',
  'tТтΤτŦŧᴛᎢꓔ₮',
  'uՍսυɄʉᴜꓴ',
  'vѴѵνᴠᏙꓦ',
  'wԜԝωᴡᎳꓪ',
  'xХхΧχꓫ',
  'yУуҮүΥʏᎩꓬ',
  'zΖᴢᏃꓜ',
];
const latin = new Map(signs.flatMap(([letter, ...others]) => others.map((sign) => [sign, letter] as const)));

/** How a word looks at a glance: the same for all that a reader would take for one another. Empty for mere ornament. */
export const lookOf = (word: string): string =>
  word
    // The one in front only says that a ticker follows.
    .replace(/^\$/, '')
    // Takes marks off their letters, and makes plain ones of wide, round and bold forms.
    .normalize('NFKD')
    .replace(/./gu, (sign) => latin.get(sign) ?? sign.toLowerCase())
    .replace(/[^\p{L}\p{N}]/gu, '');

/** Whether a symbol is one of these tickers, which are looks, has it as one of its words, or behind zeros. */
export const bearsTicker = (symbol: string, tickers: ReadonlySet<string>): boolean =>
  [symbol, ...symbol.split(/\s+/)].some((word) => {
    const look = lookOf(word);
    // Honest wrappers put a single letter O in front, as others do a W.
    const zeros = /^\p{N}/u.test(word) ? /^o+/ : /^oo+/;
    return tickers.has(look) || tickers.has(look.replace(zeros, ''));
  });
