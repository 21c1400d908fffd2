/** Takes a link and answers null, or answers the link to leave it waiting. */
export type LinkListener = (link: string) => string | null;

let waiting: string | null = null;
let listener: LinkListener | null = null;

/** Holds the newest link that the app was opened with until a home screen is there to take it. */
export const CachedLinking = {
  getLastLink: () => waiting,

  /** Offers the waiting link once more. */
  openLastLink(): void {
    if (waiting !== null && listener) waiting = listener(waiting);
  },

  /** There is one listener at a time. Returns what removes it. */
  setListener(next: LinkListener): () => void {
    if (listener) throw new Error('Listener already set');
    listener = next;
    CachedLinking.openLastLink();
    return () => {
      if (listener !== next) throw new Error('Internal error');
      listener = null;
    };
  },
};

export function handleLinkReceived(link: string): void {
  waiting = link;
  CachedLinking.openLastLink();
}
