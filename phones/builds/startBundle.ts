import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import nitro from 'react-native-nitro-modules/package.json' with { type: 'json' };
import { expect, onTestFinished, vi } from 'vitest';
import type { HttpAdapter } from '@/ton/client/http';
import { buildPhones } from '../../scripts/bundle';

type Values = Record<string, string | number | boolean>;

export interface Start {
  /** What the device holds, by store and key. The app's main store is "mmkv.default". */
  stores?: Record<string, Values>;
  /** Native modules in place of those of `native.js`: the members that matter, or null for a build without the module. */
  modules?: Record<string, object | null>;
  /** Answers in the place of the native side, where no server ever does. */
  fetch?: HttpAdapter;
}

/**
 * Runs a platform's bundle in a scope that has nothing of Node or a browser, until the test ends. An error that the app
 * reports or logs fails the test. Frames pass once the test has seen a text.
 */
export async function startBundle(platform: 'android' | 'ios', { stores = {}, modules = {}, fetch }: Start = {}) {
  const [bundle] = globSync(join(await buildPhones(), '_expo/static/js', platform, '*.js'));
  const seen = {
    stores: structuredClone(stores),
    /** All that were ever drawn. */
    texts: [] as string[],
    /** The addresses that the app has asked. */
    requests: [] as string[],
    /** Of the native calls that `native.js` notes. */
    calls: [] as string[],
  };
  const errors: string[] = [];
  const report = (error: unknown) => errors.push(String((error as Error | undefined)?.stack ?? error));
  const faults = () =>
    [...errors, ...Object.values(seen.stores['error-logs'] ?? {})].map((text) => `${text}`.slice(0, 500));

  const timers = createTimers(report);
  process.on('unhandledRejection', report);
  onTestFinished(async () => {
    await timers.end();
    process.off('unhandledRejection', report);
    expect(faults()).toEqual([]);
  });

  const decodeBase64 = (text: string) => Uint8Array.from(Buffer.from(text, 'base64')).buffer;
  const phone = { ...seen, errors, given: modules, nitroVersion: nitro.version, decodeBase64 };
  const scope = createContext({ phone, TextEncoder, TextDecoder, atob, btoa, ...timers.globals });
  for (const file of [join(import.meta.dirname, '../engine.js'), join(import.meta.dirname, 'native.js'), bundle!]) {
    runInContext(readFileSync(file, 'utf8'), scope, file);
  }
  if (fetch) scope.fetch = fetch;
  scope.RN$AppRegistry?.runApplication('main', { rootTag: 1, fabric: true });

  /** Waits until an expectation holds. Gives up at the app's first fault. */
  async function until(check: () => void): Promise<void> {
    await vi.waitFor(() => faults().length > 0 || check(), { timeout: 30_000 });
    expect(faults()).toEqual([]);
  }

  return {
    ...seen,
    until,
    /** What the bundle itself has under an exported name, for work that takes more presses than can be made here. */
    exported<Module>(name: keyof Module & string) {
      const defines = new RegExp(`\\be\\.${name}=|\\(e,["']${name}["']`);
      const [line, ...others] = readFileSync(bundle!, 'utf8')
        .split('\n')
        .filter((line) => defines.test(line));
      expect([!!line, others.length], name).toEqual([true, 0]);
      return scope.__r(Number(/,(\d+),\[[\d,]*\]\);$/.exec(line!)?.[1])) as Module;
    },
    /** Waits for a text, and answers what the app had asked its servers before the frame that shows it. */
    async shows(text: string): Promise<string[]> {
      await until(() => expect(seen.texts).toContain(text));
      const asked = [...seen.requests];
      timers.letFramesPass();
      return asked;
    },
  };
}

function createTimers(report: (error: unknown) => void) {
  const running = new Map<number, NodeJS.Timeout>();
  const frames = Promise.withResolvers<void>();
  let lastId = 0;
  let isEnded = false;

  const timer =
    (set: typeof setInterval, after?: Promise<void>) =>
    (task: (...args: unknown[]) => void, ms?: number, ...args: unknown[]) => {
      const id = ++lastId;
      const run = async () => {
        if (after) await after;
        if (running.has(id)) task(...args);
      };
      if (!isEnded)
        running.set(
          id,
          set(() => run().catch(report), ms),
        );
      return id;
    };
  const clear = (id: number) => {
    clearTimeout(running.get(id));
    running.delete(id);
  };

  return {
    globals: {
      setTimeout: timer(setTimeout),
      setInterval: timer(setInterval),
      requestAnimationFrame: (task: (...args: unknown[]) => void) =>
        timer(setTimeout, frames.promise)(task, 16, performance.now()),
      clearTimeout: clear,
      clearInterval: clear,
      cancelAnimationFrame: clear,
    },
    letFramesPass: frames.resolve,
    /** Lets what is due run first. */
    async end() {
      await new Promise((done) => setTimeout(done, 16));
      isEnded = true;
      for (const id of running.keys()) clear(id);
    },
  };
}
