/*
 * Finds out what a page leaves open. `wrapBrowser` runs before the page's own scripts and replaces
 * the timer functions, the socket constructors and the listener methods with ones that record each
 * call and where it came from. `openHandles` turns these records into lines of text inside the
 * page, and `takeHandles` samples them about once a second from outside while an action runs.
 * `noteHandles` must therefore come before the page load that is to be measured.
 */
import type { Page } from '@playwright/test';

declare global {
  var openHandles: () => string[];
}

/** Notes sockets, timers and listeners from the next load of the page on, with the place that opened each. */
export const noteHandles = (page: Page) => page.addInitScript(wrapBrowser);

/**
 * What is open, a line for each: its kind and the functions that opened it. Some come and go, like the timer that says when
 * an answer has aged: `count` chooses between the highest and the lowest number that were there while `during` lasted.
 */
export async function takeHandles(
  page: Page,
  during: () => Promise<unknown>,
  count: (...numbers: number[]) => number,
): Promise<string[]> {
  const devTools = await page.context().newCDPSession(page);
  const takes: Map<string, string[]>[] = [];
  let isOver = false;
  // Not awaited here, because the samples are taken while it runs.
  const end = during().then(() => {
    isOver = true;
  });
  // The check comes last, so there is at least one sample even if `during` ends at once.
  do {
    // Drops unreachable sockets and targets first, which would otherwise still be counted through
    // their weak references.
    await devTools.send('HeapProfiler.collectGarbage');
    takes.push(Map.groupBy(await page.evaluate(() => globalThis.openHandles()), (name) => name));
    await page.waitForTimeout(1000);
  } while (!isOver);
  await Promise.all([end, devTools.detach()]);
  const names = new Set(takes.flatMap((take) => [...take.keys()]));
  // A name seen 2, 3 and 2 times gives two lines with Math.min and three with Math.max. A sample
  // without the name counts as 0, so with Math.min whatever was missing once is left out.
  return [...names].flatMap((name) =>
    Array<string>(count(...takes.map((take) => take.get(name)?.length ?? 0))).fill(name),
  );
}

function wrapBrowser() {
  // An error knows where it was made.
  type Place = Error;
  const nameOf = (kind: string, { stack = '' }: Place) => {
    // Finds the named functions in the stack. Of a, b, c, d and e the first is dropped and the
    // next three are kept: "kind < b < c < d".
    const names = [...stack.matchAll(/ at (?:async )?(?:new )?([^\s(]+) \(/g)].map(([, name]) => name!);
    return `${kind} < ${names.slice(1, 4).join(' < ')}`;
  };

  const timers = new Map<number, { kind: string; place: Place }>();
  // The originals have to be taken before they are replaced below, or the wrappers would call
  // themselves.
  const { setTimeout, setInterval, clearTimeout } = window;
  type Start = (run: TimerHandler, delay?: number, ...given: unknown[]) => number;
  const timed =
    (kind: string, start: Start, isOnce: boolean): Start =>
    (run, delay, ...given) => {
      const id = start(
        (...received: unknown[]) => {
          // A timeout is over once it fires; an interval stays on record until it is cleared.
          if (isOnce) timers.delete(id);
          if (typeof run === 'function') run(...received);
        },
        delay,
        ...given,
      );
      timers.set(id, { kind, place: new Error() });
      return id;
    };
  // Timeouts and intervals share one set of ids in browsers, so one function can clear both.
  const clear = (id?: number) => {
    timers.delete(id!);
    clearTimeout(id);
  };
  Object.assign(globalThis, {
    setTimeout: timed('timeout', setTimeout, true),
    setInterval: timed('interval', setInterval, false),
    clearTimeout: clear,
    clearInterval: clear,
  });

  const sockets = new Map<WeakRef<WebSocket | EventSource>, Place>();
  // A proxy leaves constants such as WebSocket.OPEN and instanceof checks working, and passing
  // `made` on keeps subclasses intact.
  const counted = <Kind extends typeof WebSocket | typeof EventSource>(Original: Kind): Kind =>
    new Proxy(Original, {
      construct(target, given, made) {
        const socket = Reflect.construct(target, given, made) as WebSocket;
        sockets.set(new WeakRef(socket), new Error());
        return socket;
      },
    });
  Object.assign(globalThis, { WebSocket: counted(WebSocket), EventSource: counted(EventSource) });

  // Nothing here may keep a target alive: those that are gone have no listeners.
  type Listener = { type: string; callback: unknown; capture: boolean; place: Place };
  const listeners = new WeakMap<EventTarget, Listener[]>();
  // A WeakMap can't be listed, so this set holds weak references to go through.
  const targets = new Set<WeakRef<EventTarget>>();
  const { addEventListener, removeEventListener } = EventTarget.prototype;
  const captures = (options: unknown) =>
    typeof options === 'object' ? !!(options as AddEventListenerOptions | null)?.capture : !!options;
  // Type, callback and capture together identify a listener, as they do in the browser.
  const forget = (target: EventTarget, type: string, callback: unknown, capture: boolean) => {
    const own = listeners.get(target);
    const index = own?.findIndex((one) => one.type === type && one.callback === callback && one.capture === capture);
    if (own && index! >= 0) own.splice(index!, 1);
  };
  EventTarget.prototype.addEventListener = function (this: EventTarget | undefined, type, callback, options) {
    const target = this ?? window;
    const capture = captures(options);
    // The browser ignores a listener that is added twice. Removing the old record first keeps the
    // count at one.
    forget(target, type, callback, capture);
    if (!listeners.has(target)) {
      listeners.set(target, []);
      targets.add(new WeakRef(target));
    }
    if (callback) listeners.get(target)!.push({ type, callback, capture, place: new Error() });
    const { once, signal } = typeof options === 'object' && options ? options : {};
    const end = () => forget(target, type, callback, capture);
    // Goes through the original method, so this helper isn't recorded itself. It clears the record
    // when the event comes, as the browser then drops the listener unasked.
    if (once) addEventListener.call(target, type, end, { once, capture });
    if (signal) addEventListener.call(signal, 'abort', end, { once: true });
    addEventListener.call(target, type, callback, options);
  };
  EventTarget.prototype.removeEventListener = function (this: EventTarget | undefined, type, callback, options) {
    const target = this ?? window;
    forget(target, type, callback, captures(options));
    removeEventListener.call(target, type, callback, options as EventListenerOptions);
  };

  globalThis.openHandles = () => [
    ...[...timers.values()].map(({ kind, place }) => nameOf(kind, place)),
    ...[...sockets].flatMap(([reference, place]) => {
      const socket = reference.deref();
      // Below 2 means connecting or open, for both kinds of socket.
      return socket && socket.readyState < 2 ? nameOf(`socket ${new URL(socket.url).pathname}`, place) : [];
    }),
    ...[...targets].flatMap((reference) => {
      const target = reference.deref();
      // Nodes outside the document are left out, even if something still holds them.
      if (!target || (target instanceof Node && !target.isConnected)) return [];
      const kind = target.constructor.name;
      return listeners.get(target)!.map(({ type, place }) => nameOf(`${kind} on ${type}`, place));
    }),
  ];
}
