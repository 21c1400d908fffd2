/*
 * Sets the biometrics state, then null, and compares what the atom shows with what the getter
 * reads.
 */
import { createStore } from 'jotai';
import { expect, onTestFinished, test } from 'vitest';
import { biometricsState, getBiometricsState, passcodeState } from './securityState';
import { storage } from './storage';

test('the biometrics state set to null keeps what is stored', () => {
  onTestFinished(() => storage.clearAll());
  const root = createStore();
  // Read before any write, so these are the values for empty storage.
  expect([root.get(passcodeState), root.get(biometricsState)]).toEqual(['not-set', null]);
  root.set(biometricsState, 'in-use');
  root.set(biometricsState, null);
  expect([root.get(biometricsState), getBiometricsState()]).toEqual([null, 'in-use']);
});
