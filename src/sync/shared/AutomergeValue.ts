import { sha256 } from '@noble/hashes/sha2.js';
import {
  applyUpdateV2,
  Doc,
  encodeStateAsUpdate,
  encodeStateAsUpdateV2,
  encodeStateVector,
  Array as SharedList,
  Map as SharedRecord,
  snapshot,
  snapshotContainsUpdate,
} from 'yjs';
import { utf8 } from '@/ton/bytes';

/** Changes a document in place. What it returns plays no part. */
export type Edit<T> = (document: T) => unknown;

/**
 * A JSON record that several devices change at the same time. Merging their copies keeps what each has changed; of two
 * changes to one text, number or list item, all devices keep the same one.
 */
export class AutomergeValue<T extends object> {
  readonly #doc: Doc;
  #plain: Readonly<T> | undefined;

  private constructor(doc: Doc) {
    this.#doc = doc;
  }

  /** A new document whose only change is `initialise`. Copies made on several devices merge as if they shared it. */
  static fromEmpty<T extends object>(initialise: Edit<T>): AutomergeValue<T> {
    const first = new Doc();
    const record = {} as T;
    initialise(record);
    for (const [name, value] of Object.entries(record)) {
      // The same change has to have the same id everywhere, whatever else the initialiser of another version makes.
      first.clientID = new DataView(sha256(utf8.encode(name)).buffer).getUint32(0);
      first.transact(() => writeMember(rootOf(first), name, value));
    }
    return AutomergeValue.fromExisting(encodeStateAsUpdateV2(first));
  }

  /** Raises when the bytes are no document. */
  static fromExisting<T extends object>(bytes: Uint8Array): AutomergeValue<T> {
    // Each opened copy makes its changes under a random id of its own: changes under a used one would be lost.
    const doc = new Doc();
    applyUpdateV2(doc, bytes);
    return new AutomergeValue<T>(doc);
  }

  /** Only what differs afterwards counts as changed. An edit that raises changes nothing. */
  update(edit: Edit<T>): void {
    const draft = readRecord(rootOf(this.#doc)) as T;
    edit(draft);
    this.become(draft);
  }

  /** Merges every change of another copy into this one. */
  apply(other: AutomergeValue<T>): void {
    applyUpdateV2(this.#doc, encodeStateAsUpdateV2(other.#doc, encodeStateVector(this.#doc)));
    this.#plain = undefined;
  }

  /** Whether merging the other copy would bring nothing new. */
  includes(other: AutomergeValue<T>): boolean {
    return snapshotContainsUpdate(snapshot(this.#doc), encodeStateAsUpdate(other.#doc, encodeStateVector(this.#doc)));
  }

  /** Changes whatever differs from `wanted`. */
  become(wanted: Readonly<T>): void {
    this.#doc.transact(() => writeRecord(rootOf(this.#doc), wanted));
    this.#plain = undefined;
  }

  save(): Uint8Array {
    return encodeStateAsUpdateV2(this.#doc);
  }

  /** The same record until the next change. */
  getDoc(): Readonly<T> {
    this.#plain ??= readRecord(rootOf(this.#doc)) as T;
    return this.#plain;
  }
}

/**
 * Each item stands in a record of its own, as JSON. So a change leaves its place; yjs alone could only delete it and
 * insert another one, and two devices that do so leave two.
 */
type List = SharedList<SharedRecord<string>>;
const ITEM = '';

const rootOf = (doc: Doc): SharedRecord<unknown> => doc.getMap('');

function readRecord(shared: SharedRecord<unknown>): object {
  return Object.fromEntries(Array.from(shared, ([name, value]) => [name, readValue(value)]));
}

function readValue(value: unknown): unknown {
  if (value instanceof SharedRecord) return readRecord(value);
  if (value instanceof SharedList) return itemsOf(value as List).map((item) => JSON.parse(item));
  return value;
}

const itemsOf = (list: List): string[] => list.map((item) => item.get(ITEM)!);

function writeRecord(shared: SharedRecord<unknown>, wanted: object): void {
  for (const name of [...shared.keys()]) if (!Object.hasOwn(wanted, name)) shared.delete(name);
  for (const name of Object.keys(wanted).sort()) writeMember(shared, name, wanted[name as keyof typeof wanted]);
}

function writeMember(shared: SharedRecord<unknown>, name: string, value: unknown): void {
  const standing = shared.get(name);
  if (value === undefined) {
    shared.delete(name);
  } else if (Array.isArray(value)) {
    const list = standing instanceof SharedList ? standing : shared.set(name, new SharedList());
    writeList(list as List, value);
  } else if (typeof value === 'object' && value !== null) {
    const record = standing instanceof SharedRecord ? standing : shared.set(name, new SharedRecord());
    writeRecord(record as SharedRecord<unknown>, value);
  } else if (value !== standing) {
    shared.set(name, value);
  }
}

/** Items that are equal at both ends stay; those between them are changed in place as far as they go. */
function writeList(list: List, wanted: readonly unknown[]): void {
  const standing = itemsOf(list);
  const items = wanted.map((item) => JSON.stringify(item));
  const shorter = Math.min(standing.length, items.length);
  let start = 0;
  while (start < shorter && standing[start] === items[start]) start++;
  let end = 0;
  while (end < shorter - start && standing.at(-1 - end) === items.at(-1 - end)) end++;

  const changed = items.slice(start, items.length - end);
  const inPlace = shorter - start - end;
  for (let i = 0; i < inPlace; i++) list.get(start + i).set(ITEM, changed[i]!);
  list.delete(start + inPlace, standing.length - end - start - inPlace);
  list.insert(
    start + inPlace,
    changed.slice(inPlace).map((item) => new SharedRecord([[ITEM, item]])),
  );
}
