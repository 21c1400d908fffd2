import { joinScripts, strictly, unsupportedAddress, webOriginOf } from './scripts';
import type { PageViewProps } from './types';

/** What a page's bootstrap says on its port. */
type Word =
  | { kind: 'message'; text: string }
  | { kind: 'loaded' }
  /** Within the document. */
  | { kind: 'moved'; address: string; replaces: boolean }
  /** It has stopped a move, and asks for it. */
  | { kind: 'ask'; address: string; replaces: boolean }
  /** A reload or a form, which only the page itself can carry out. */
  | { kind: 'leaving'; address: string; replaces: boolean }
  | { kind: 'step'; by: number }
  | { kind: 'escape' };

/** One document of the frame. Nothing else ever holds the other end of its port. */
interface Line {
  port: MessagePort;
  origin: string;
}

/**
 * Drives a frame as a phone drives its web view. A browser lets nobody put a script into a foreign page, so the page
 * has to ask for it: see `localnet/pages/bootstrap.js`. A page that doesn't is only shown.
 */
export class PageFrame {
  private line: Line | null = null;
  /** All frames of a window share one history, so this one keeps its own. */
  private addresses: string[] = [];
  private index = -1;
  /** The load that is under way, and the place that it will take in the list. */
  private move: { address: string; index: number; isStep: boolean } | null = null;
  private reported: string | null = null;
  private scrolls = true;
  private readonly closing = new AbortController();

  constructor(
    private readonly element: HTMLIFrameElement,
    private readonly props: () => PageViewProps,
  ) {
    const { signal } = this.closing;
    window.addEventListener('message', (event) => this.greet(event), { signal });
    element.addEventListener('load', () => this.settleSilentLoad(), { signal });
  }

  open(address: string): void {
    if (isLoadable(address)) this.go(address, this.index + 1);
    else this.props().onFailure?.(unsupportedAddress);
  }

  get canGoBack(): boolean {
    return this.index > 0;
  }

  step(by: number): void {
    const address = this.addresses[this.index + by];
    if (address) this.go(address, this.index + by, true);
  }

  reload(): void {
    // Going to the same address would only scroll, if it has a fragment.
    if (this.line) this.run('location.reload();');
    else if (this.move) this.go(this.move.address, this.move.index, this.move.isStep);
    else if (this.index >= 0) this.step(0);
    else this.open(this.props().source.uri);
  }

  run(script: string): void {
    this.line?.port.postMessage(strictly(script));
  }

  letScroll(scrolls: boolean): void {
    this.scrolls = scrolls;
    this.run(`document.documentElement.style.overflow = '${scrolls ? '' : 'hidden'}';`);
  }

  close(): void {
    this.closing.abort();
    this.hangUp();
    this.move = null;
  }

  private go(address: string, index: number, isStep = false): void {
    this.move = { address, index, isStep };
    this.props().onLoadStart?.();
    this.element.contentWindow?.location.replace(address);
  }

  private hangUp(): void {
    this.line?.port.close();
    this.line = null;
  }

  private arrive(address: string, replaces = false): void {
    const { index, isStep } = this.move ?? { index: this.placeOf(address, replaces), isStep: false };
    if (!isStep && index > this.index) this.addresses.length = index;
    this.addresses[index] = address;
    this.index = index;
    this.move = null;
    if (address === this.reported) return;
    this.reported = address;
    this.props().onAddress?.(address);
  }

  private placeOf(address: string, replaces: boolean): number {
    return replaces || address === this.addresses[this.index] ? this.index : this.index + 1;
  }

  private greet({ source, origin, data, ports: [port] }: MessageEvent): void {
    const address = data?.quillonPage;
    if (source !== this.element.contentWindow || !port || !liesOn(origin, address) || !isLoadable(address)) return;
    this.hangUp();
    const line = { port, origin };
    this.line = line;
    port.onmessage = (event) => this.line === line && this.hear(line, event.data);
    const scripts = this.props().beforeLoad?.filter((script) => (script.origin ?? origin) === origin);
    this.run(joinScripts(scripts ?? []));
    this.arrive(address);
  }

  private hear({ port, origin }: Line, word: Word | null): void {
    const { onMessage, afterLoad, onLoadEnd, guard } = this.props();
    switch (word?.kind) {
      case 'message': {
        const reply = (script: string) => port.postMessage(strictly(script));
        onMessage?.({ text: String(word.text), origin, address: this.addresses[this.index]!, reply });
        break;
      }
      case 'loaded':
        if (!this.scrolls) this.letScroll(false);
        if (afterLoad) this.run(afterLoad);
        onLoadEnd?.();
        break;
      case 'moved':
        if (liesOn(origin, word.address)) this.arrive(word.address, word.replaces);
        break;
      case 'ask': {
        const address = String(word.address);
        if (guard(address, this.addresses[this.index]!) && isLoadable(address))
          this.go(address, this.placeOf(address, word.replaces));
        break;
      }
      case 'leaving':
        if (!liesOn(origin, word.address)) break;
        this.move = { address: word.address, index: this.placeOf(word.address, word.replaces), isStep: false };
        break;
      case 'step':
        this.step(Number(word.by));
        break;
      case 'escape':
        // Keys go where the focus is: a page under another screen has none to pass on.
        if (document.activeElement === this.element) this.element.dispatchEvent(escapeKey());
    }
  }

  /** A frame says "load" for the browser's error page too, and a bootstrap would have greeted by now. */
  private async settleSilentLoad(): Promise<void> {
    const { move } = this;
    if (!move) return;
    const answer = await fetch(move.address, { method: 'HEAD', mode: 'no-cors' }).catch(() => null);
    if (this.move !== move) return;
    this.hangUp();
    this.arrive(move.address);
    if (answer) this.props().onLoadEnd?.();
    else this.props().onFailure?.({ code: -6, description: 'connection failed' });
  }
}

const liesOn = (origin: string, address: unknown): address is string =>
  typeof address === 'string' && webOriginOf(address) === origin;

/** A page of the app's own origin, or a `javascript:` address, would have the app's storage. */
function isLoadable(address: string): boolean {
  const origin = webOriginOf(address);
  return origin !== null && origin !== location.origin;
}

const escapeKey = () => new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
