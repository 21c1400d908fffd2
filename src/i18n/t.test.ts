/*
 * Checks texts at run time and at compile time: how `t` fills slots, what happens in a language
 * without a table, and which English texts hold blanks or breaks that an edit could lose. The
 * language is shared by the whole module, whichever jotai store sets it, so the last hook puts
 * English back.
 */
import { createStore } from 'jotai';
import { afterAll, expect, test } from 'vitest';
import { langKey } from '@/core/stores/emptyPersistence';
import { storagePersistence } from '@/core/stores/storage';
import { en } from './en';
import { currentLanguage, languageState } from './language';
import { type TextKey, t } from './t';
import { textsOf } from './textsOf';
import type { TextTable } from './textTable';

afterAll(async () => {
  await createStore().set(languageState, 'en');
  // Choosing English stores its code too, so the key is deleted after that choice, not before.
  storagePersistence.delete(langKey);
});

test('slots take their values as they stand', () => {
  expect(t('common.cancel')).toBe('Cancel');
  expect(t('aiChat.characterCount', { count: 1 })).toBe('1/1000');
  expect(t('aiChat.characterCount', { count: 5n })).toBe('5/1000');
  expect(t('install.message', { name: '<b>&</b>' })).toBe('<strong><b>&</b></strong> wants to connect to your account');
  // The name holds a slot, replacement patterns of `String.replace` and a nesting call of i18next.
  // None of them may be expanded.
  expect(t('jetton.productButtonSubtitle', { jettonName: "{{count}} $& $t(common.ok) $'", count: 2 })).toBe(
    "{{count}} $& $t(common.ok) $' and 2 others",
  );
});

test('a language without a table is remembered, and its texts are English', async () => {
  const store = createStore();
  await store.set(languageState, 'zh');
  expect([store.get(languageState), currentLanguage(), storagePersistence.getString(langKey)]).toEqual([
    'zh',
    'zh',
    'zh',
  ]);
  // A new store has no value of its own yet, so its first read takes the language from
  // `currentLanguage`.
  expect(createStore().get(languageState)).toBe('zh');
  expect([t('lang'), t('common.today')]).toEqual(['en', 'Today']);
});

test('blanks, line breaks and no-break spaces belong to the texts', () => {
  const texts = [...textsOf(en)];
  const keysWith = (pattern: RegExp) => texts.filter(([, text]) => pattern.test(text)).map(([key]) => key);
  expect(keysWith(/^ | $/).sort()).toEqual([
    'auth.codeSubtitle',
    'legal.subtitle',
    'neocrypto.termsAndPrivacy',
    'newAddressFormat.description_0_0',
    'newAddressFormat.description_0_1',
    'products.staking.unstakeLiquid.message',
    'products.staking.unstakeLiquidUsde.message',
    'swap.termsAndPrivacy',
  ]);
  expect(keysWith(/\S\n\S/).sort()).toEqual([
    'auth.phoneSubtitle',
    'changelly.description',
    'deleteAccount.confirm.message',
    'deleteAccount.confirm.onlyThis',
    'deleteAccount.description',
    'swap.description',
    'welcome.slide_2.subtitle',
  ]);
  expect(keysWith(/\S\n\n\S/).sort()).toEqual(['neocrypto.description', 'order.orderCloseDescription']);
  expect(en.common.termsOfService).toBe('Terms\u00a0Of\u00a0Service');
  expect(en.common.privacyPolicy).toBe('Privacy\u00a0Policy');
  expect(en.products.staking.join.successEtimation).toContain('{{amount}}\u00a0REZA\u00a0(');
  expect(en.products.staking.banner.estimatedEarnings).toContain('{{amount}}\u00a0REZA\u00a0(');
  // The four texts checked above are the only ones with a no-break space, so a further one has to
  // raise this number.
  expect(keysWith(/\u00a0/).length).toBe(4);
});

test('mistakes in texts are refused by the compiler', () => {
  const theme = 'light' as 'light' | 'dark';
  const anyKey: TextKey = 'common.back' as TextKey;
  expect([t(`theme.${theme}`, { more: 'than needed' }), t(anyKey)]).toEqual(['Light', 'Back']);
  // @ts-expect-error no such text
  expect(t('common.cancell')).toBe('common.cancell');
  // @ts-expect-error the value is missing
  expect(t('common.viewIn')).toBe('View in {{name}}');
  // @ts-expect-error one of two values is missing
  expect(t('transfer.error.gaslessNotEnoughCoins', { fee: '1' })).toContain('{{missing}}');
  // @ts-expect-error another language needs a value here
  expect(t('products.staking.info.depositFeeDescription')).not.toContain('{{');

  // `and` is taken out for the first table and put back in the second, whose only mistake is then
  // `andMore`.
  const { and, ...others } = en.common;
  const tables: TextTable[] = [
    // @ts-expect-error a text is missing
    { ...en, common: others },
    // @ts-expect-error English lacks this text
    { ...en, common: { and, ...others, andMore: '' } },
  ];
  expect(tables).toHaveLength(2);
});
