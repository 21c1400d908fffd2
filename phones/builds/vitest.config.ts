/*
 * Has setup.ts build the bundles once, and gives each test two minutes.
 */
import { join } from 'node:path';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { alias: { '@': join(import.meta.dirname, '../../src') } },
  test: { dir: import.meta.dirname, globalSetup: join(import.meta.dirname, 'setup.ts'), testTimeout: 120_000 },
});
