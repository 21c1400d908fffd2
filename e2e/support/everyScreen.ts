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

/** Opens a screen over home, or over the hardware wallet's shell, and waits until it has come to rest. */
export async function openForm(page: Page, form: ScreenForm): Promise<void> {
  await page.evaluate((form) => testHook.openForm(form), form);
  await page.waitForTimeout(300);
  const latest = Date.now() + 30_000;
  for (let unrest = await unrestOf(page); unrest; unrest = await unrestOf(page)) {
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
    /^ *- (button|link|checkbox|switch|radio|tab|menuitem|textbox|searchbox|slider|progressbar|dialog)\b(?! ").*/gm,
  );
  const titles = heard.match(/heading .*\[level=1\]/g) ?? [];
  return [
    ...(titles.length > 1 ? [`several titles: ${titles.join()}`] : []),
    ...withoutRole,
    ...(nameless ?? []).map((line) => `no name: ${line.trim()}`),
  ];
}

/**
 * What a finger misses: a control that takes touches on less than 44 points in height without a neighbour that needs
 * the rest, or one whose own place a neighbour takes.
 */
export const findCramped = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const at = (x: number, y: number) => document.elementFromPoint(x, y);
    const controlAt = (x: number, y: number) => at(x, y)?.closest('[data-press], input, textarea, iframe, [role=link]');
    const nameOf = (element: Element) => `"${element.ariaLabel || element.textContent}"`;
    const isIn = ({ left, right, top, bottom }: DOMRect, x: number, y: number) =>
      x >= left && x <= right && y >= top && y <= bottom;
    const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY);

    /** Undefined where the control can't be measured: something lies over it, or it is at the edge of a list. */
    const look = (control: Element): string | null | undefined => {
      const { left, right, top, bottom } = control.getBoundingClientRect();
      const [x, y] = [(left + right) / 2, (top + bottom) / 2];
      if (controlAt(x, y) !== control) return undefined;
      const edges = [
        [x, top + 2],
        [x, bottom - 2],
        [left + 2, y],
        [right - 2, y],
      ] as const;
      for (const [x, y] of edges) {
        if (control.contains(at(x, y))) continue;
        const other = controlAt(x, y);
        const isWidened = other && !isIn(other.getBoundingClientRect(), x, y);
        return isWidened ? `${nameOf(other)} takes the touches of ${nameOf(control)}` : undefined;
      }
      let scroller = control.parentElement;
      while (scroller && !scrolls(scroller)) scroller = scroller.parentElement;
      const frame = scroller?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight);
      if (!isIn(frame, x, y - 22) || !isIn(frame, x, y + 22)) return undefined;

      let height = 1;
      for (const step of [-1, 1]) {
        let far = step;
        while (Math.abs(far) < 44 && controlAt(x, y + far) === control) far += step;
        if (controlAt(x, y + far)) return null;
        height += Math.abs(far) - 1;
      }
      return height < 43 ? `${nameOf(control)} takes touches on ${height} points` : null;
    };

    const controls = [...document.querySelectorAll('[data-press]')].filter((control) => !control.closest('[inert]'));
    const unseen = controls.filter((control) => look(control) === undefined);
    const seen = controls.filter((control) => !unseen.includes(control)).map(look);
    const scrolled = unseen.map((control) => {
      control.scrollIntoView({ block: 'center', behavior: 'instant' });
      return look(control);
    });
    return [...seen, ...scrolled].filter((fault) => typeof fault === 'string');
  });
