import type { AutomergeValue, Edit } from './AutomergeValue';

/** A saved document in Base64, where there is one. */
export type DocumentText = string | null | undefined;

/**
 * The edits of one value that this process has made and the service hasn't got yet. A merge alone settles two changes of
 * one thing by chance; doing these edits again on top of what others wrote lets the later one win.
 */
export class UnsentEdits<T extends object> {
  /** Merged, these documents have everything but the edits. */
  readonly #below: DocumentText[];
  readonly #edits: Edit<T>[] = [];
  readonly #assemble: (texts: readonly DocumentText[]) => AutomergeValue<T>;
  /** The last write, and how many of the edits it carried. */
  #written: { text: string; count: number } | undefined;

  constructor(below: DocumentText[], assemble: (texts: readonly DocumentText[]) => AutomergeValue<T>) {
    this.#below = below;
    this.#assemble = assemble;
  }

  add(edit: Edit<T>): void {
    this.#edits.push(edit);
  }

  /** `text` has all edits so far, and is about to be written. */
  writing(text: string): void {
    this.#written = { text, count: this.#edits.length };
  }

  /** What the edits make of the service's document. Undefined where the merge says all. */
  redoOn(theirs: AutomergeValue<T>, text: string, ours: AutomergeValue<T>): Readonly<T> | undefined {
    // A write may have arrived although its answer didn't. An edit that adds to a list must not be done twice.
    if (this.#written && theirs.includes(this.#assemble([this.#written.text]))) {
      this.#edits.splice(0, this.#written.count);
      this.#below.push(this.#written.text);
      this.#written = undefined;
    }
    if (this.#edits.length === 0 || ours.includes(theirs)) return undefined;

    this.#below.push(text);
    const document = this.#assemble(this.#below);
    for (const edit of this.#edits) {
      try {
        document.update(edit);
      } catch {
        // What it changed is gone.
      }
    }
    return document.getDoc();
  }
}
