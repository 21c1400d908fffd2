/*
 * Follows links through the module's single waiting slot, which all steps here share, so their
 * order matters.
 */
import { expect, test, vi } from 'vitest';
import { CachedLinking, handleLinkReceived } from './cachedLinking';

test('the newest link waits for a listener, and for as long as the listener leaves it', () => {
  handleLinkReceived('one');
  handleLinkReceived('two');
  let isLocked = true;
  const listener = vi.fn((link: string) => (isLocked ? link : null));
  // Setting the listener offers it "two" at once; being locked, it hands the link back.
  const remove = CachedLinking.setListener(listener);
  expect(() => CachedLinking.setListener(() => null)).toThrow('Listener already set');
  expect(CachedLinking.getLastLink()).toBe('two');

  isLocked = false;
  CachedLinking.openLastLink();
  // The call before took the link, so this one finds nothing to offer.
  CachedLinking.openLastLink();
  handleLinkReceived('three');
  expect(listener.mock.calls.flat()).toEqual(['two', 'two', 'three']);
  expect(CachedLinking.getLastLink()).toBeNull();

  remove();
  expect(remove).toThrow('Internal error');
});
