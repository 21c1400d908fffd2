import { runInNewContext as mockRun } from 'node:vm';
import { expect, jest, test } from '@jest/globals';
import { testClock } from '@/testing/testClock';
import { copySecret } from '@/ui/feedback/copySecret';

// The system's clipboard, as it is while the user is in another app: written to, and read by nobody else.
const mockClipboard = { text: '', expiresAt: Infinity };
jest.mock('expo-clipboard', () => ({
  getStringAsync: async () => '',
  async setStringAsync(text: string, options?: { ios: { expiresAt: Date } }) {
    const { expiresAt } = (process.env.EXPO_OS === 'ios' && options?.ios) || {};
    Object.assign(mockClipboard, { text, expiresAt: expiresAt?.getTime() ?? Infinity });
    return true;
  },
}));

// The other runtime has a clock of its own, and of a worklet only its text and what that names.
const mockOther = testClock();
jest.mock('react-native-worklets', () => ({
  createWorkletRuntime: () => ({}),
  scheduleOnRN: (run: () => void) => run(),
  scheduleOnRuntime(_runtime: object, worklet: { __initData: { code: string } }) {
    const setTimeout = (run: () => void, ms: number) => void mockOther.after(ms, run);
    mockRun(worklet.__initData.code, { setTimeout }).call(worklet);
  },
}));

test("a copied secret is gone after a minute in another app, where React Native's timers stand still", async () => {
  jest.useFakeTimers();
  let now = Date.now();
  async function heldAfter(seconds: number) {
    now += seconds * 1000;
    mockOther.pass(seconds * 1000);
    for (let turn = 0; turn < 9; turn++) await Promise.resolve();
    return now < mockClipboard.expiresAt ? mockClipboard.text : '';
  }
  await copySecret('first');
  const held = [await heldAfter(30)];
  jest.setSystemTime(now);
  await copySecret('second');
  held.push(await heldAfter(59), await heldAfter(1));
  jest.useRealTimers();
  expect(held).toEqual(['first', 'second', '']);
});
