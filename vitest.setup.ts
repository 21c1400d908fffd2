import { afterAll, expect, vi } from 'vitest';
import { Cell } from '@/ton/cell/Cell';

// Cells with the same content are equal, wherever their bytes stand and whether they have been hashed.
expect.addEqualityTesters([(a, b) => (a instanceof Cell && b instanceof Cell ? a.equals(b) : undefined)]);

// The next file of this worker gets its globals, the clock among them, as they were.
afterAll(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
