export class TrieNode {
  readonly children = new Map<string, TrieNode>();
  /** Whether a stored word ends here. */
  end = false;

  constructor(
    readonly key?: string,
    readonly parent?: TrieNode,
  ) {}

  /** The characters from the root down to here. */
  getWord(): string {
    return (this.parent?.getWord() ?? '') + (this.key ?? '');
  }
}

/** Adds every stored word at or below the node to the list, in no order. */
export function findAllWords(node: TrieNode, list: string[]): void {
  if (node.end) list.push(node.getWord());
  for (const child of node.children.values()) findAllWords(child, list);
}

/** Words that can be found by how they begin. */
export class Trie {
  readonly root = new TrieNode();
  readonly allWords = new Set<string>();

  insert(word: string): void {
    this.allWords.add(word);
    let node = this.root;
    for (const key of word) {
      let child = node.children.get(key);
      if (!child) {
        child = new TrieNode(key, node);
        node.children.set(key, child);
      }
      node = child;
    }
    node.end = true;
  }

  contains(word: string): boolean {
    return this.allWords.has(word);
  }

  /** Every word that begins with the prefix, by character codes: a stored prefix itself comes first. */
  find(prefix: string): string[] {
    let node = this.root;
    for (const key of prefix) {
      const child = node.children.get(key);
      if (!child) return [];
      node = child;
    }
    const words: string[] = [];
    findAllWords(node, words);
    return words.sort();
  }
}
