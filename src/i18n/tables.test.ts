/*
 * Compares the tables of the other languages with the English one, key by key: their form,
 * sentences left in English, and words of mixed alphabets. `textsOf` flattens a table into a map,
 * `formOf` reduces a text to what a screen relies on, and `otherForms` and `leftEnglish` hold the
 * accepted exceptions. A table is loaded in `beforeAll`, so `texts` can be read only while a test
 * runs.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { en } from './en';
import { langResources } from './language';
import { textsOf } from './textsOf';

const english = textsOf(en);

/** Keys whose text has another form than the English one, and that form. */
const otherForms: Record<string, Record<string, string>> = {
  ru: {
    'auth.title': '',
    'products.staking.info.depositFeeDescription': '{{amount}}',
    'legal.subtitle': '',
    'welcome.slide_2.subtitle': 'blank at the end',
  },
  de: { 'auth.phoneSubtitle': '' },
};

const cards = ['products.nuvela.accounts.prepaidCard'];
const sandbox = ['welcome.titleDev'];
const offlineApp = ['devTools.nuvelaOfflineApp'];

/** Longer texts that read as in English, by their key or its beginning. */
const leftEnglish: Record<string, string[]> = {
  ru: [
    ...cards,
    ...sandbox,
    ...offlineApp,
    'products.nuvela.card.title',
    'products.nuvela.enroll.poweredBy',
    'products.staking.pools.liquidUsde',
  ],
  es: [...cards, ...sandbox, 'products.nuvela.transaction.'],
  de: [...cards, ...sandbox, ...offlineApp, 'changelly.quillonBannerTitle'],
  fr: [...cards, ...sandbox, ...offlineApp],
  it: [...cards, ...sandbox, 'changelly.quillonBannerTitle'],
  uk: [...cards, ...sandbox, 'products.staking.pools.liquidUsde'],
};

/** What a screen relies on: slots, tags, line breaks and the blanks that join a sentence. */
const formOf = (text: string): string =>
  [
    ...(text.match(/\{\{.*?\}\}|[{}]|<\/?\w+>|\n+/g) ?? []).sort(),
    ...(text.startsWith(' ') ? ['blank at the start'] : []),
    ...(text.endsWith(' ') ? ['blank at the end'] : []),
  ].join();

test('the settings list eight languages in this order', () => {
  expect(Object.keys(langResources)).toEqual(['en', 'ru', 'es', 'de', 'fr', 'it', 'pt', 'uk']);
});

// English comes first in the list and is the measure for the others, so `slice(1)` leaves it out.
describe.each(Object.entries(langResources).slice(1))('the table "%s"', (code, source) => {
  let texts: Map<string, string>;
  const keysWhere = (holds: (text: string, key: string) => boolean) =>
    [...texts].filter(([key, text]) => holds(text, key)).map(([key]) => key);

  beforeAll(async () => {
    texts = textsOf((typeof source === 'function' ? await source() : source).texts);
  });

  test('names its code, and has no empty text', () => {
    expect(texts.get('lang')).toBe(code);
    expect(keysWhere((text) => text.trim() === '')).toEqual([]);
  });

  test('has the slots, tags, line breaks and end blanks of English', () => {
    // A listed form wins over the English one. As `formOf` sorts its pieces, a translation may
    // reorder slots: "{{a}} of {{b}}" and "{{b}} of {{a}}" both give "{{a}},{{b}}".
    const expected = (key: string) => otherForms[code]?.[key] ?? formOf(english.get(key)!);
    expect(keysWhere((text, key) => formOf(text) !== expected(key))).toEqual([]);
  });

  test('holds no English sentence, and no word of two alphabets', () => {
    // An entry that ends with a dot covers the keys below it; one without a dot has to be the
    // whole key.
    const isMeant = (key: string) =>
      leftEnglish[code]?.some((one) => key === one || (one.endsWith('.') && key.startsWith(one)));
    // Equal texts of one or two words pass. A blank at the end adds a part: "Pay now " splits into
    // three and is reported unless listed.
    expect(
      keysWhere((text, key) => text === english.get(key) && text.split(/\s/).length >= 3 && !isMeant(key)),
    ).toEqual([]);
    // A Latin letter right beside a Cyrillic one betrays a look-alike typed on the wrong keyboard,
    // which no reader would see.
    expect(keysWhere((text) => /[a-z]\p{sc=Cyrillic}|\p{sc=Cyrillic}[a-z]/iu.test(text))).toEqual([]);
  });

  test.each([
    ['spamFilter.description', 'txActions.addressMarkSpam'],
    ['contacts.description', 'common.add'],
    ['security.auth.biometricsCorrupted.message', 'security.auth.biometricsCorrupted.restore'],
    ['security.auth.biometricsCorrupted.messageLogout', 'security.auth.biometricsCorrupted.logout'],
    ['hardwareWallet.connectionHIDDescription_2', 'common.continue'],
  ])('calls the button in %s what it bears', (sentence, button) => {
    // The sentence quotes the button, so a new label on the button fails here until the sentence
    // follows.
    expect(texts.get(sentence)).toContain(texts.get(button));
  });
});
