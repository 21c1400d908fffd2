import { beforeEach, expect, test } from 'vitest';
import { captureError, clearAllErrorLogs, deleteErrorLog, getErrorLogs, saveErrorLog } from './log';
import { sanitizeErrorData, sanitizeErrorValue } from './sanitizeErrorData';
import { errorLogStorage } from './stores/storage';

beforeEach(clearAllErrorLogs);

const az = 'abcdefghijklmnopqrstuvwxyz';
const phrase = 'abandon ability able about above absent absorb abstract absurd abuse access accident'.split(' ');
const words = (separator: string) => phrase.join(separator);
const spread = Object.fromEntries(phrase.map((word, index) => [`w${index + 1}`, word]));
const prose =
  'You can not use this account now because the other device has sent a message that will change the balance, so please try again when the network is ready or ask for help';
const bytes = (count: number) => Array.from({ length: count }, (_, index) => index);

test.each([
  [`see https://a.io/x/${az}?a=abcde&b=${az}#end`, 'see https://a.io/[secret_path]?a=abcde&b=[secret_param]#end'],
  [`http://a.io/?a=${az}.1&b=${az}%20`, `http://a.io/?a=${az}.1&b=${az}%20`],
  [`0x${'ab'.repeat(10)} 0x${'ab'.repeat(9)}`, `[hex_string_data] 0x${'ab'.repeat(9)}`],
  ['01:23:45:67:89:ab:cd:ef:01:23', '[hex_string_data]'],
  ['f'.repeat(40), '[hex_string_data]'],
  ['f'.repeat(39), '[base64_string_data]'],
  ['f'.repeat(31), 'f'.repeat(31)],
  [`key: ${'Ab+/'.repeat(11)}==.`, 'key: [base64_string_data].'],
  [bytes(20).join(), '[uint8array_object]'],
  [bytes(19).join(), bytes(19).join()],
  [`token eyJhbGciOiJI-zI1.eyJpZCI6MX0_.${'a-'.repeat(20)}b`, 'token [session_token]'],
  ['at www.example.com', 'at www.example.com'],
  [`bad words: ${words(' ')}!`, 'bad words: [seed_phrase_removed]!'],
  [words('\n').toUpperCase(), '[seed_phrase_removed]'],
  [words(', '), '[seed_phrase_removed]'],
  [phrase.map((word, index) => `${index + 1}. ${word}`).join(' '), '1. [seed_phrase_removed]'],
  [`${words(' ')} ${words(' ')}`, '[seed_phrase_removed]'],
  [`${words(' ')} quillon ${phrase.slice(1).join(' ')}`, '[seed_phrase_removed]'],
  [`${words(' ')} ${words(' ')}`.replace('abuse', 'abuze').replace(/able(?!.*able)/, 'abel'), '[seed_phrase_removed]'],
  [JSON.stringify(words('\n')), '"[seed_phrase_removed]"'],
  [`q=${encodeURIComponent(words(','))}`, 'q=[seed_phrase_removed]'],
  [JSON.stringify(spread), '{"w1":"[seed_phrase_removed]"}'],
  [JSON.stringify(new Uint8Array(32).fill(200)), '{[uint8array_object]}'],
  [JSON.stringify(JSON.stringify(new Uint8Array(32))), '"{[uint8array_object]}"'],
  [`key ${'Ab-9_cdE'.repeat(5)}xyz.`, 'key [base64_string_data].'],
  [`key_${'ab'.repeat(32)}`, 'key_[hex_string_data]'],
  ['in a-module-with-a-very-long-name-of-plain-words', 'in a-module-with-a-very-long-name-of-plain-words'],
  [prose, prose],
  [words(' ').replace('above', 'quillon'), words(' ').replace('above', 'quillon')],
])('masks %j', (text, masked) => {
  expect(sanitizeErrorData(text)).toBe(masked);
});

// Patterns that try again from every character would run into the time limit.
test.each(['f', 'a-', 'a/', 'http://', '\\', '1, ', '"1":1,', '%25'])(
  'a long run of %j is masked, then cut',
  (piece) => {
    expect(sanitizeErrorData(`${piece.repeat(200_000)}===`).length).toBeLessThanOrEqual(4001);
  },
);

test('a phrase across the cut is masked whole', () => {
  expect(sanitizeErrorData(`${'x '.repeat(1980)}${words(' ')}`)).not.toContain('abandon');
});

test('causes and errors among the data are kept, and masked', () => {
  const cause = new Error(`key ${'f'.repeat(64)}`, { cause: 'full' });
  captureError(new Error('outer', { cause }), 'Keys:open', { other: new TypeError('inner') });
  expect(getErrorLogs()[0]!.additionalData).toMatchObject({
    cause: { message: 'key [hex_string_data]', cause: 'full' },
    other: { name: 'TypeError', message: 'inner' },
  });
});

test('masks structures and keeps their form', () => {
  const circle: Record<string, unknown> = { key: 'f'.repeat(40) };
  circle.self = circle;
  expect(
    sanitizeErrorValue({
      list: ['x', [1, 'f'.repeat(40)], null, true],
      phrase,
      spread,
      rows: phrase.map((word, index) => ({ index, word })),
      secretKey: bytes(64),
      seed: new Uint8Array(32),
      sent: { ...new Uint8Array(32) },
      numbers: [1, 2, 3],
      circle,
    }),
  ).toEqual({
    list: ['x', [1, '[hex_string_data]'], null, true],
    phrase: '[seed_phrase_removed]',
    spread: '[seed_phrase_removed]',
    rows: '[seed_phrase_removed]',
    secretKey: '[uint8array_object]',
    seed: '[uint8array_object]',
    sent: '[uint8array_object]',
    numbers: [1, 2, 3],
    circle: { key: '[hex_string_data]', self: '[circular]' },
  });
});

test('the log keeps the newest 50 errors, without their secrets', () => {
  errorLogStorage.set('error_logs', 'no list');
  expect(getErrorLogs()).toEqual([]);
  for (let count = 0; count <= 50; count++) saveErrorLog({ message: `error ${count}`, stack: '', url: '' });
  expect(getErrorLogs().map(({ message }) => message)).toEqual(bytes(50).map((index) => `error ${index + 1}`));
  expect(Object.keys(getErrorLogs()[0]!).sort()).toEqual(['id', 'message', 'timestamp']);

  captureError(new Error(words(' ')), 'Keys:open', { amount: 5n });
  const last = getErrorLogs().at(-1)!;
  expect(last).toMatchObject({
    message: '[seed_phrase_removed]',
    url: 'Keys:open',
    additionalData: { amount: 'bn=5' },
  });
  expect(last.stack).not.toContain('abandon');
  deleteErrorLog(last.id);
  expect(getErrorLogs()).toHaveLength(49);
});
