/** What a browser keeps of other sites is the browser's: no page can empty it. */
export async function clearWebContent(): Promise<void> {}

export const WebViewCacheSweeper = () => null;
