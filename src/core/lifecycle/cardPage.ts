let clear = () => {};

/** The hidden page of the card service says here how to clear its local storage. Returns the end of that. */
export function registerCardPage(clearStorage: () => void): () => void {
  clear = clearStorage;
  return () => {
    if (clear === clearStorage) clear = () => {};
  };
}

/** Does nothing while no page is loaded. */
export const clearWebViewLocalStorage = (): void => clear();
