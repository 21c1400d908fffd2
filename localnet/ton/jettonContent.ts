/*
 * Turns a jetton's describing fields into a cell and back. The first byte picks the layout: a
 * dictionary keyed by the SHA-256 of each field's name, or a bare link. The writer makes the
 * dictionary layout alone, while both readers also take the link.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { bytes, ref } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';

/**
 * The type, the writer and the reader all follow this list, so a field added here is carried by
 * all three.
 */
const fields = ['name', 'symbol', 'decimals', 'description', 'image', 'uri'] as const;

/** What a jetton says of itself; every field is a claim of whoever made it. */
export type JettonContent = { [Field in (typeof fields)[number]]?: string };

const ON_CHAIN = 0;
const OFF_CHAIN = 1;

const fieldKey = (field: string) => sha256(utf8.encode(field));

export function writeContent(content: JettonContent): Cell {
  const entries = new Dictionary(bytes(32), ref);
  for (const field of fields) {
    const text = content[field];
    // An absent field gets no entry, but an empty string does, so the two stay apart when read
    // back.
    if (text !== undefined) entries.set(fieldKey(field), beginCell().storeUint(0, 8).storeStringTail(text).endCell());
  }
  return beginCell().storeUint(ON_CHAIN, 8).storeMaybeRef(entries.toCell()).endCell();
}

export function readContent(cell: Cell): JettonContent {
  const slice = cell.beginParse();
  const kind = slice.loadUint(8);
  if (kind === OFF_CHAIN) return { uri: slice.loadStringTail() };
  if (kind !== ON_CHAIN) return {};
  const entries = Dictionary.load(slice, bytes(32), ref);
  const content: JettonContent = {};
  for (const field of fields) {
    const text = entries.get(fieldKey(field))?.beginParse();
    // A missing entry gives undefined here and is skipped like one whose first byte is not 0.
    if (text?.loadUint(8) === 0) content[field] = text.loadStringTail();
  }
  return content;
}

/** Where the content is published; null if it stands on the chain itself. */
export function contentLink(cell: Cell): string | null {
  const slice = cell.beginParse();
  return slice.loadUint(8) === OFF_CHAIN ? slice.loadStringTail() : null;
}
