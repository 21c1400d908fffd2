/*
 * Pins how an answer's markup is split into text and elements, copied as plain text, thinned of
 * moving parts and cut into headings and bold spans. Most cases are tables of an input and its
 * expected result. A helper flattens a parsed answer into short strings, so that order and place
 * are compared at once. One test replays an answer growing character by character, and another
 * feeds very long texts.
 */
import { expect, test } from 'vitest';
import { extractPlainText, parseAIMarkupWithOrder, parseTextFormatting, withoutExcessMotion } from './markup';

/** Texts as they are, elements as "<type>", and what stands below the bubble behind a "|". */
function outline(text: string): string[] {
  const { content, trailingComponents } = parseAIMarkupWithOrder(text);
  const inside = content.map((part) => (part.type === 'text' ? part.content : `[${part.component.type}]`));
  return [...inside, ...trailingComponents.map(({ type }) => `|${type}`)];
}

const chips = '<chips>\n<chip value="a" title="A"/> <chip title=\'B\' />\n</chips>';

// The quoted ">" in the nav row counts as the end of the tag, and no slash stands before it, so
// the tag stays text. The div row stays whole because the outer block is taken first and the
// search goes on behind it. In the last row the loader starts before the end of the chips block
// and is skipped.
test.each([
  ["Hi <sticker name='veskar_hello'/> you", ['Hi', '[sticker]', 'you']],
  [`Pick:\n${chips}<button url="u" />`, ['Pick:', '|chips', '|button']],
  ['<loader/>', ['[loader]']],
  ['<button url="u"/>', ['|button']],
  ['', ['']],
  [' as it is ', [' as it is ']],
  ['<chips></chips> <odd a="1"/> <constructor/> <Loader/>', ['<chips></chips> <odd a="1"/> <constructor/> <Loader/>']],
  ['<chips><chip/></chips>', ['<chips><chip/></chips>']],
  ['<loader /> and <stic', ['[loader]', 'and <stic']],
  ['<nav title="a > b"/>', ['<nav title="a > b"/>']],
  ['1 < 2 <b>and</b> <tx/>', ['1 < 2 <b>and</b>', '[tx]']],
  [`<div>${chips}</div>`, [`<div>${chips}</div>`]],
  ['a <chips><loader/><chip title="A"/></chips> b', ['a', 'b', '|chips']],
])('the parts of %j', (text, parts) => expect(outline(text)).toEqual(parts));

// Unquoted values and spaces around "=" don't match, so the sticker's name falls back to empty.
// `toEqual` passes over keys that are undefined, hence the short expectations.
test.each([
  ['<sticker name=veskar_cry loop = "false"/>', { name: '' }],
  [`<nav route="A" route='B' junk title='say "&amp;"'/>`, { route: 'B', title: 'say "&amp;"' }],
  [
    '<tx merchantCategory="Groceries" date="1970-01-01T00:00:01Z"/>',
    { type: 'ton', merchantCategory: 'groceries', date: 1000 },
  ],
  ['<tx date="soon" __proto__="x"/>', { type: 'ton', date: Number.NaN }],
])('the attributes of %s', (text, attributes) =>
  expect(parseAIMarkupWithOrder(text).content).toEqual([
    { type: 'component', component: { type: expect.any(String), attributes } },
  ]),
);

test('every beginning of an answer keeps the elements that were whole, and loses no word', () => {
  // Chips and button stand behind every inline element. An inline one after them would come before
  // them in the outline and break the comparison of beginnings.
  const answer = `## Head\nfirst <sticker name="veskar_good" /> **second** <tx id="1" amount="2"/><nav route="Theme"/> third ${chips}<button url="u"/> fourth`;
  let before: string[] = [];
  for (let length = 0; length <= answer.length; length++) {
    const text = answer.slice(0, length);
    const parts = outline(text);
    const elements = parts.filter((part) => /^[[|]/.test(part));
    expect(elements.slice(0, before.length)).toEqual(before);
    // A word is looked for only once its last letter has come.
    for (const word of text.match(/first|second|third|fourth/g) ?? []) expect(parts.join()).toContain(word);
    before = elements;
  }
  expect(before).toEqual(['[sticker]', '[tx]', '[nav]', '|chips', '|button']);
});

// Quick only because the scan reuses the ">" it found for all the tags before it, and because a
// block whose last closing tag lies behind it isn't searched for.
test('long runs of tags that are never closed are read and copied like any text', () => {
  // So long that a search from each tag to the end would take minutes.
  const hostile = `${'<a'.repeat(50_000)} <${'b'.repeat(100_000)}></c>${'<c>'.repeat(300_000)}`;
  expect(outline(hostile)).toEqual([hostile]);
  expect(extractPlainText('x<a/>'.repeat(200_000))).toBe('x'.repeat(200_000));
});

test('of a flood of stickers and loaders the first twenty are drawn, and all else', () => {
  const { content } = parseAIMarkupWithOrder(`${'<sticker/><loader/>'.repeat(500)}End<tx/>`);
  // Ten stickers and ten loaders make the twenty; the last two parts are the text "End" and the
  // transaction.
  expect(withoutExcessMotion(content)).toEqual([...content.slice(0, 20), ...content.slice(-2)]);
});

// An unknown self-closing tag is dropped from the copy, while a chips block without chips stays.
test.each([
  ['One\n\ntwo <button url="u"/>', 'One two'],
  [`# **Sum**\n<tx id="1"/>\n${chips} end`, '# **Sum** end'],
  ['<chips></chips><odd/> <b>x</b>', '<chips></chips> <b>x</b>'],
])('%j is copied as %j', (text, copied) => expect(extractPlainText(text)).toBe(copied));

// In "***a***" the span begins at the second asterisk, which leaves one on each side. Bold marks
// in a heading stay as text, and an empty line gives an empty segment between two breaks.
test.each([
  ['a**b**c', ['a', 'bold b', 'c']],
  ['***a***', ['*', 'bold a', '*']],
  ['a ** b', ['a ** b']],
  ['# **a**', ['1 **a**']],
  ['### a\n\n**b**', ['3 a', '\n', '', '\n', 'bold b']],
  ['#### a\n## \n#a', ['#### a', '\n', '## ', '\n', '#a']],
])('the segments of %j', (text, segments) =>
  expect(
    parseTextFormatting(text).map(({ text, heading, bold }) =>
      heading ? `${heading} ${text}` : bold ? `bold ${text}` : text,
    ),
  ).toEqual(segments),
);
