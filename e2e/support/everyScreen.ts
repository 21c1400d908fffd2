import type { Page } from '@playwright/test';
import type { ScreenForm } from '../pages/app';
import { unrestOf } from './inSight';

/** Whoever connects a device may come from a software wallet, and lets go of the one before. */
const connecting: readonly string[] = ['LedgerOnboarding', 'Ledger', 'LedgerDeviceSelection', 'LedgerSelectAccount'];
const locking: readonly string[] = ['AppStartAuth', 'AppAuth'];

/** What a software wallet or a hardware wallet can open, those last that lock the app. */
export async function listForms(page: Page, isHardware: boolean): Promise<ScreenForm[]> {
  const forms = (await page.evaluate(() => testHook.forms())).filter(
    ([route]) => (route.includes('Ledger') && !connecting.includes(route)) === isHardware,
  );
  const locks = ([route]: ScreenForm) => locking.includes(route);
  return [...forms.filter((form) => !locks(form)), ...forms.filter(locks)];
}

/** A request to connect that can't be read loads until it is closed. */
const isEndless = ([route, form]: ScreenForm) => route === 'TonConnectAuthenticate' && form === 'damagedLink';

/** Opens a screen over home, or over the hardware wallet's shell, and waits until it has come to rest. */
export async function openForm(page: Page, form: ScreenForm): Promise<void> {
  await page.evaluate((form) => testHook.openForm(form), form);
  await page.waitForTimeout(300);
  const latest = Date.now() + 30_000;
  for (let unrest = await unrestOf(page); unrest && !isEndless(form); unrest = await unrestOf(page)) {
    if (Date.now() > latest) throw new Error(unrest);
    await page.waitForTimeout(100);
  }
  // A screen slides in, and so may what it has loaded.
  await page.evaluate(async () => {
    const moves = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity);
    await Promise.allSettled(moves.map(({ finished }) => finished));
  });
}

/** What can be pressed on the page, but not by somebody who only hears it. */
export async function findMute(page: Page): Promise<string[]> {
  const withoutRole = await page.evaluate(() => {
    const roles =
      'a, button, input, textarea, select, iframe, video, ' +
      ['button', 'link', 'checkbox', 'switch', 'radio', 'tab', 'menuitem', 'option', 'slider', 'searchbox', 'textbox']
        .map((role) => `[role=${role}]`)
        .join();
    const isPointed = (element: Element | null) => !!element && getComputedStyle(element).cursor === 'pointer';
    return (
      [...document.querySelectorAll<HTMLElement>('#root *')]
        .filter((element) => element.tabIndex >= 0 || (isPointed(element) && !isPointed(element.parentElement)))
        .filter(
          (element) =>
            element.checkVisibility({ visibilityProperty: true }) && !element.closest('[inert], [aria-hidden=true]'),
        )
        // The text beside a box ticks it, too. The box has the name.
        .filter((element) => !element.matches(roles) && !element.previousElementSibling?.matches('[role=checkbox]'))
        .map((element) => `no role: ${element.outerHTML.slice(0, 200)}`)
    );
  });
  const heard = await page.locator('body').ariaSnapshot();
  const nameless = heard.match(
    /^ *- (button|link|checkbox|switch|radio|tab|menuitem|textbox|searchbox|slider)\b(?! ").*/gm,
  );
  return [...withoutRole, ...(nameless ?? []).map((line) => `no name: ${line.trim()}`)];
}
