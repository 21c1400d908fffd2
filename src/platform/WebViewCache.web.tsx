/** What a browser keeps of other sites is the browser's: no page can empty it. */
export function clearWebViewCache(): void {}

export const WebViewCacheSweeper = () => null;
