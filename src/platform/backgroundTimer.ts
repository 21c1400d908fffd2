import { createWorkletRuntime, scheduleOnRN, scheduleOnRuntime, type WorkletRuntime } from 'react-native-worklets';

/** Kept for good: a timer ends with its runtime. */
let runtime: WorkletRuntime | undefined;

/**
 * Runs something once, so many milliseconds from now, also while the user is in another app. There Android's half of React
 * Native stops its own timers; those of a worklet runtime have their own thread. A system that has frozen or ended the app
 * still runs nothing.
 */
export function runInBackgroundAfter(ms: number, run: () => void): void {
  runtime ??= createWorkletRuntime({ name: 'timers' });
  // Only the call goes to the other runtime. What `run` knows stays here.
  scheduleOnRuntime(runtime, () => {
    'worklet';
    setTimeout(() => scheduleOnRN(run), ms);
  });
}
