// The tags of the assistant's markup. They are read by hand: a pattern that backtracks would hang on a hostile text.

export interface Tag {
  name: string;
  start: number;
  end: number;
  /** The attributes of a self-closing tag, or the content of a block. */
  inner: string;
}

/** Given an opening tag, where the whole ends and what it holds. Null if it isn't of the kind. */
type Complete = (name: string, nameEnd: number, bracket: number) => Pick<Tag, 'end' | 'inner'> | null;

/** From left to right, each search beginning behind the last find. */
function scan(text: string, complete: Complete): Tag[] {
  const tags: Tag[] = [];
  const opening = /<(\w+)/g;
  let bracket = 0;
  for (let found = opening.exec(text); found; found = opening.exec(text)) {
    const name = found[1]!;
    if (bracket < opening.lastIndex) bracket = text.indexOf('>', opening.lastIndex);
    if (bracket < 0) break;
    const rest = complete(name, opening.lastIndex, bracket);
    if (!rest) continue;
    tags.push({ name, start: found.index, ...rest });
    opening.lastIndex = rest.end;
  }
  return tags;
}

export const selfClosingTags = (text: string): Tag[] =>
  scan(text, (_name, nameEnd, bracket) =>
    text[bracket - 1] === '/' ? { end: bracket + 1, inner: text.slice(nameEnd, bracket - 1) } : null,
  );

export function pairedBlocks(text: string): Tag[] {
  // Else each tag that is never closed would have the whole rest searched.
  const lastClosing = new Map([...text.matchAll(/<\/\w+>/g)].map((found) => [found[0], found.index]));
  return scan(text, (name, _nameEnd, bracket) => {
    const closing = `</${name}>`;
    if ((lastClosing.get(closing) ?? -1) < bracket) return null;
    const at = text.indexOf(closing, bracket);
    return { end: at + closing.length, inner: text.slice(bracket + 1, at) };
  });
}

export type Attributes = Readonly<Partial<Record<string, string>>>;

/** Values stand in quotes, and are taken as written. Of two with one name the last counts. */
export const parseAttributes = (text: string): Attributes =>
  Object.fromEntries(
    [...text.matchAll(/\b(\w+)=(?:"([^"]*)"|'([^']*)')/g)].map(([, name, double, single]) => [name, double ?? single]),
  );
