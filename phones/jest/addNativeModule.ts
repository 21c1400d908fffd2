import { afterEach, jest } from '@jest/globals';
import { NativeModules } from 'react-native';

type Call = [name: string, ...args: unknown[]];

const added = new Set<string>();
afterEach(() => {
  for (const module of added) delete NativeModules[module];
});

/** Gives the build a native module until the test ends. Its calls succeed, and are noted in the list that is answered. */
export function addNativeModule(module: string, members: Record<string, unknown> = {}): Call[] {
  added.add(module);
  const calls: Call[] = [];
  const noting =
    (name: string) =>
    async (...args: unknown[]) =>
      void calls.push([name, ...args]);
  NativeModules[module] = new Proxy(
    { addListener: jest.fn(), removeListeners: jest.fn(), ...members } as Record<string, unknown>,
    { get: (known, name: string) => known[name] ?? noting(name) },
  );
  return calls;
}
