/*
 * Runs the generated page script in a separate JavaScript context with a hand-made window, and
 * plays the app's side of the bridge. Calls made by the page land in `posted`; answers go back as
 * script text through `tell`. Time stands still: a timer fires just when a test calls its `fire`.
 */
import { createContext, runInContext } from 'node:vm';
import { describe, expect, it } from 'vitest';
import { getInjectableJSMessage, objectToInjection, toScriptLiteral } from './pageScript';

/**
 * Quotes, backtick and backslash could end or bend a string literal, the tag could end a script
 * element, and the last characters could end a line.
 */
const nasty = `"'\`\\ \${1} </script><!-- \u2028\u2029 \n`;
const api = { deviceInfo: { appName: nasty }, protocolVersion: 2, connect() {}, send() {} };

function openPage(timeoutMs?: number) {
  const listeners: ((event: object) => void)[] = [];
  const posted: { type: string; invocationId: string; name: string; args: unknown[] }[] = [];
  const timers = new Set<{ fire(): void; ms: number }>();
  // A new context has the language's own globals but none of the browser's, so whatever the script
  // uses must be given here.
  const window = createContext({
    btoa,
    MessageEvent,
    // A set keeps insertion order, so the last member is the record just added. It serves as the
    // timer's handle, by which `clearTimeout` finds it again.
    setTimeout: (fire: () => void, ms: number) => [...timers.add({ fire, ms })].at(-1),
    clearTimeout: (timer: never) => timers.delete(timer),
    addEventListener: (_: string, listener: never) => listeners.push(listener),
    dispatchEvent: (event: object) => listeners.map((listener) => listener(event)),
    ReactNativeWebView: { postMessage: (text: string) => posted.push(JSON.parse(text)) },
  });
  // The script reaches its globals through `window.`, so the context must contain itself under
  // that name.
  window.window = window;
  const run = (script: string) => runInContext(script, window);
  const install = () => run(objectToInjection(api, timeoutMs));
  // The script draws call ids at random, so an answer has to copy the id of a recorded call.
  const responseTo = (index: number, status: string, data: unknown) =>
    JSON.stringify({ type: 'functionResponse', invocationId: posted[index]!.invocationId, status, data });
  install();
  return {
    window,
    posted,
    timers,
    install,
    responseTo,
    wallet: () => window.quillon.tonconnect,
    tell: (text: string) => run(getInjectableJSMessage(text)),
  };
}

describe('the page script', () => {
  it('carries any text there and back, and nothing in it ends a line or the script', async () => {
    const page = openPage();
    expect(page.wallet().deviceInfo).toEqual({ appName: nasty });
    const call = page.wallet().send({ text: nasty }, 2);
    expect(page.posted).toMatchObject([{ type: 'invokeRnFunc', name: 'send', args: [{ text: nasty }, 2] }]);
    page.tell(page.responseTo(0, 'fulfilled', nasty));
    expect(await call).toBe(nasty);
    // The text is both key and value here, as both end up in the script.
    expect(toScriptLiteral({ [nasty]: nasty })).not.toMatch(/[<\n\u2028\u2029]/);
  });

  it('matches answers in any order, and passes over what is none', async () => {
    const page = openPage();
    const [first, second] = [page.wallet().connect(), page.wallet().send()];
    // The first isn't JSON, the second parses to nothing, and the third names a member that an
    // ordinary object inherits. The table of calls has no prototype, so it finds no call there.
    for (const text of ['{', 'null', '{"type":"functionResponse","invocationId":"constructor"}']) page.tell(text);
    // This carries the right id for the first call. Were it heard, `first` would resolve to 'from
    // a frame'.
    page.window.dispatchEvent({ isTrusted: true, data: page.responseTo(0, 'fulfilled', 'from a frame') });
    page.tell(page.responseTo(1, 'rejected', 'No'));
    page.tell(page.responseTo(0, 'fulfilled', 'Yes'));
    await expect(second).rejects.toThrow('No');
    expect(await first).toBe('Yes');
    expect(page.timers.size).toBe(0);
  });

  it('gives up on a call after the time limit, but not on an answered one', async () => {
    const page = openPage(5000);
    page.wallet().connect();
    const late = page.wallet().send();
    page.tell(page.responseTo(0, 'fulfilled', null));
    // The answer to `connect` cleared its timer, so the one left belongs to `send`.
    expect([...page.timers].map(({ ms }) => ms)).toEqual([5000]);
    for (const { fire } of page.timers) fire();
    await expect(late).rejects.toThrow('bridge timeout for function with name: send');
  });

  it('keeps open calls and listeners over a second run', async () => {
    const page = openPage();
    const heard: unknown[] = [];
    const stop = page.wallet().listen((event: unknown) => heard.push(event));
    const call = page.wallet().connect();
    page.install();
    page.tell(page.responseTo(0, 'fulfilled', 1));
    page.tell('{"type":"event","event":"first"}');
    stop();
    page.wallet().listen((event: unknown) => heard.push(`other: ${event}`));
    // The listener is already gone, so its index is -1. Splicing at -1 would remove the last
    // listener, which is the other one.
    stop();
    page.tell('{"type":"event","event":"second"}');
    expect(await call).toBe(1);
    expect(heard).toEqual(['first', 'other: second']);
  });
});
