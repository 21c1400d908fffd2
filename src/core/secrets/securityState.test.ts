/*
 * Checks that setting null changes the biometrics state on show but not the stored one.
 */
import { createStore } from 'jotai';
import { expect, onTestFinished, test } from 'vitest';
import { storage } from '../stores/storage';
import { biometricsState, getBiometricsState, passcodeState } from './securityState';

test('the biometrics state set to null keeps what is stored', () => {
  onTestFinished(() => storage.clearAll());
  const root = createStore();
  expect([root.get(passcodeState), root.get(biometricsState)]).toEqual(['not-set', null]);
  root.set(biometricsState, 'in-use');
  root.set(biometricsState, null);
  // The atom gives null, while `getBiometricsState` reads storage, where 'in-use' remains.
  expect([root.get(biometricsState), getBiometricsState()]).toEqual([null, 'in-use']);
});
