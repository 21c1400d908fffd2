import type { z } from 'zod';

/** Texts by namespace and key. A null text removes the entry. */
export class InMemoryCache {
  readonly #texts = new Map<string, string>();

  get(namespace: string, key: string): string | null {
    return this.#texts.get(`${namespace}$$${key}`) ?? null;
  }

  set(namespace: string, key: string, text: string | null): void {
    if (text === null) {
      this.#texts.delete(`${namespace}$$${key}`);
    } else {
      this.#texts.set(`${namespace}$$${key}`, text);
    }
  }
}

/** One namespace of a cache, whose values have one layout. A text that no longer fits it reads as absent. */
export class TypedCache<Key, Value> {
  readonly #cache: InMemoryCache;
  readonly #namespace: string;
  readonly #layout: z.ZodType<Value>;
  readonly #encodeKey: (key: Key) => string;

  constructor(cache: InMemoryCache, namespace: string, layout: z.ZodType<Value>, encodeKey: (key: Key) => string) {
    this.#cache = cache;
    this.#namespace = namespace;
    this.#layout = layout;
    this.#encodeKey = encodeKey;
  }

  get(key: Key): Value | null {
    const text = this.#cache.get(this.#namespace, this.#encodeKey(key));
    return text === null ? null : (this.#layout.safeParse(JSON.parse(text)).data ?? null);
  }

  set(key: Key, value: Value | null): void {
    this.#cache.set(this.#namespace, this.#encodeKey(key), value === null ? null : JSON.stringify(value));
  }
}
