import {
  type AIChatElement,
  createButtonElement,
  createLoaderElement,
  createNavElement,
  createStickerElement,
  createTxElement,
  parseChipsElement,
} from './elements';
import { type Attributes, pairedBlocks, parseAttributes, selfClosingTags, type Tag } from './tags';

export type MessagePart = { type: 'text'; content: string } | { type: 'component'; component: AIChatElement };

export interface ParsedMessage {
  /** Inside the bubble. */
  content: MessagePart[];
  /** Below it. */
  trailingComponents: AIChatElement[];
}

const builders = new Map<string, (attributes: Attributes) => AIChatElement>([
  ['sticker', createStickerElement],
  ['button', createButtonElement],
  ['nav', createNavElement],
  ['tx', createTxElement],
  ['loader', createLoaderElement],
]);

const byStart = (a: Tag, b: Tag) => a.start - b.start;

const chipsBlocks = (text: string) =>
  pairedBlocks(text).flatMap((block) => {
    const element = block.name === 'chips' && parseChipsElement(block.inner);
    return element ? [{ ...block, element }] : [];
  });

/** An answer of the assistant. What is no element, a tag that is cut off included, stays text. */
export function parseAIMarkupWithOrder(text: string): ParsedMessage {
  const tags = selfClosingTags(text).flatMap((tag) => {
    const element = builders.get(tag.name)?.(parseAttributes(tag.inner));
    return element ? [{ ...tag, element }] : [];
  });
  const found = [...tags, ...chipsBlocks(text)].sort(byStart);
  if (found.length === 0) return { content: [{ type: 'text', content: text }], trailingComponents: [] };

  const parsed: ParsedMessage = { content: [], trailingComponents: [] };
  let cursor = 0;
  const addTextUpTo = (end: number) => {
    const content = text.slice(cursor, end).trim();
    if (content) parsed.content.push({ type: 'text', content });
  };
  for (const { start, end, element } of found) {
    // Inside a chips block.
    if (start < cursor) continue;
    addTextUpTo(start);
    if (element.type === 'button' || element.type === 'chips') parsed.trailingComponents.push(element);
    else parsed.content.push({ type: 'component', component: element });
    cursor = end;
  }
  addTextUpTo(text.length);
  return parsed;
}

/** For the clipboard: one line, without chips and self-closing tags. */
export function extractPlainText(text: string): string {
  let plain = '';
  let cursor = 0;
  for (const { start, end } of [...chipsBlocks(text), ...selfClosingTags(text)].sort(byStart)) {
    if (start < cursor) continue;
    plain += text.slice(cursor, start);
    cursor = end;
  }
  return (plain + text.slice(cursor)).replace(/\s+/g, ' ').trim();
}

/** Of stickers and loaders. Each moves by itself: a hundred hold the app up for seconds, a thousand for a minute. */
const MAX_MOVING = 20;

export function withoutExcessMotion(content: MessagePart[]): MessagePart[] {
  let count = 0;
  return content.filter(
    (part) => part.type === 'text' || !['sticker', 'loader'].includes(part.component.type) || ++count <= MAX_MOVING,
  );
}

export interface TextSegment {
  text: string;
  heading?: 1 | 2 | 3;
  bold?: boolean;
}

function segmentsOf(line: string): TextSegment[] {
  const [, marks, title] = /^(#{1,3})\s+([\s\S]+)$/.exec(line) ?? [];
  if (marks && title) return [{ text: title, heading: marks.length as TextSegment['heading'] }];
  // Every second piece is the inside of a span.
  const pieces = line.split(/\*\*([^*]+)\*\*/).map((text, index) => ({ text, bold: index % 2 === 1 }));
  return pieces.length > 1 ? pieces.filter(({ text }) => text) : pieces;
}

/** Headings and bold spans, with "\n" as a segment between two lines. */
export const parseTextFormatting = (text: string): TextSegment[] =>
  text.split('\n').flatMap((line, index) => (index > 0 ? [{ text: '\n' }, ...segmentsOf(line)] : segmentsOf(line)));
