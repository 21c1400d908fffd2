import type { Ref } from 'react';

/** What a page posted with `ReactNativeWebView.postMessage`. Only the origin that the view shows is heard. */
export interface PageMessage {
  text: string;
  /** The sender's, on the system's word. */
  origin: string;
  /** Where the view was when the message came. It lies on `origin`. */
  address: string;
  /** Runs a script in the document that sent the message. Once that is gone, it runs nowhere. */
  reply(script: string): void;
}

/** Runs in strict mode, in a scope of its own. */
export interface PageScript {
  text: string;
  /** Pages of other origins neither run it nor can read it. Absent: every page gets it. */
  origin?: string;
}

export interface PageFailure {
  domain?: string;
  code: number;
  description: string;
}

export interface PageViewHandle {
  canGoBack(): boolean;
  goBack(): void;
  goForward(): void;
  stopLoading(): void;
  reload(): void;
  /** Into whatever page is shown: never an answer or a secret. */
  injectJavaScript(script: string): void;
}

/** How the view behaves under the fingers. */
export interface PageViewSettings {
  scrollEnabled?: boolean;
  /** iOS. */
  hideKeyboardAccessoryView?: boolean;
  /** iOS. */
  allowsBackForwardNavigationGestures?: boolean;
  webviewDebuggingEnabled?: boolean;
}

export interface PageViewProps extends PageViewSettings {
  ref?: Ref<PageViewHandle>;
  /** Another address is loaded at once. One that is not http or https fails. */
  source: { uri: string };
  /** What a screen reader calls it. */
  title?: string;
  /** Run in this order before the scripts of each page. A change holds from the next load. */
  beforeLoad?: readonly PageScript[];
  /** Run in each page once it has loaded. */
  afterLoad?: string;
  /**
   * Whether the top frame may go there from the page that it shows. It protects no secret: a redirect may pass unasked, and
   * Android takes a late answer for a yes.
   */
  guard(target: string, page: string): boolean;
  /** Once for each change, the first page included, and before any message from there. */
  onAddress?(address: string): void;
  onMessage?(message: PageMessage): void;
  /** A page begins to load. It ends in `onLoadEnd` or `onFailure`. */
  onLoadStart?(): void;
  /** A page has loaded. */
  onLoadEnd?(): void;
  /** The page couldn't be fetched. Whoever wants to say so covers the view. */
  onFailure?(failure: PageFailure): void;
  /** The system ended the page's process. The view is blank until it is reloaded. */
  onProcessEnd?(): void;
}
