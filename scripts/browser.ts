import { chromium } from '@playwright/test';
import { needChromium } from './chromium';

/** A browser for scripts. That of the browser tests stands in `playwright.config.ts`. */
export const openBrowser = (...args: string[]) =>
  chromium.launch({ executablePath: needChromium(), args: ['--no-sandbox', '--disable-dev-shm-usage', ...args] });

/** The size of what it shows. */
export const phone = { width: 390, height: 844 };
