import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { needChromium } from './scripts/chromium';

export default defineConfig({
  testDir: 'e2e',
  testMatch: '*.spec.ts',
  outputDir: 'dist/e2e',
  globalSetup: './e2e/support/setup.ts',
  fullyParallel: true,
  // One core is left for the rest of the machine.
  workers: Math.max(1, availableParallelism() - 1),
  forbidOnly: !!process.env.CI,
  // Small machines take longer. What one of them was too slow for once gets a second try, and is reported as flaky.
  timeout: 60_000,
  expect: { timeout: 30_000 },
  retries: 1,
  reporter: [[process.env.CI ? 'dot' : 'list'], ['json', { outputFile: 'dist/browser.json' }]],
  use: {
    actionTimeout: 30_000,
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'en-US',
    timezoneId: 'UTC',
    launchOptions: { executablePath: needChromium(), args: ['--no-sandbox', '--disable-dev-shm-usage'] },
    screenshot: 'only-on-failure',
  },
});
