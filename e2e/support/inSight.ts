import type { Frame, Page } from '@playwright/test';

export interface Control {
  /** Its label or text, and the dialog or web page that it stands in. */
  name: string;
  kind: 'press' | 'field' | 'page';
  isInDialog: boolean;
  x: number;
  y: number;
}

/** What can be pressed or filled in on the screen and on the web pages that it shows, in the documents' order. */
export async function controlsInSight(page: Page): Promise<Control[]> {
  const found = await controlsOf(page.mainFrame());
  const inPages = found.filter(({ kind }) => kind === 'page').map((site) => controlsOfSite(page, site));
  return [...found.filter(({ kind }) => kind !== 'page'), ...(await Promise.all(inPages)).flat()];
}

export const showsPage = async (page: Page): Promise<boolean> =>
  (await controlsOf(page.mainFrame())).some(({ kind }) => kind === 'page');

async function controlsOfSite(page: Page, { name, x, y }: Control): Promise<Control[]> {
  const handle = await page.evaluateHandle(([x, y]) => document.elementFromPoint(x!, y!), [x, y]);
  const element = handle.asElement();
  const frame = await element?.contentFrame().catch(() => null);
  const box = await element?.boundingBox().catch(() => null);
  if (!frame || !box) return [];
  return (await controlsOf(frame))
    .filter(({ kind }) => kind !== 'page')
    .map((one) => ({ ...one, name: `${one.name} in ${name || 'the page'}`, x: one.x + box.x, y: one.y + box.y }));
}

// A document that is just being left has nothing to press.
const controlsOf = (frame: Frame): Promise<Control[]> => frame.evaluate(listControls).catch(() => []);

function listControls(): Control[] {
  const roles = ['button', 'link', 'checkbox', 'switch', 'radio', 'tab', 'menuitem'].map((role) => `[role=${role}]`);
  const all = document.querySelectorAll<HTMLElement>(`button, a[href], input, textarea, iframe, ${roles}`);
  return [...all].flatMap((element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const x = (Math.max(0, left) + Math.min(innerWidth, right)) / 2;
    const y = (Math.max(0, top) + Math.min(innerHeight, bottom)) / 2;
    const hit = document.elementFromPoint(x, y);
    const isOutside = right <= 0 || left >= innerWidth || bottom <= 0 || top >= innerHeight;
    if (isOutside || !element.contains(hit) || element.ariaDisabled === 'true') return [];

    const text = element.ariaLabel || element.title || element.textContent || element.getAttribute('placeholder') || '';
    const dialog = element.closest('dialog, [role=dialog]')?.ariaLabel;
    const isField = element.matches('input:not([type=checkbox]), textarea');
    const name = text.replace(/\s+/g, ' ').trim().slice(0, 60) + (dialog ? ` in ${dialog}` : '');
    return [
      { name, kind: element.tagName === 'IFRAME' ? 'page' : isField ? 'field' : 'press', isInDialog: !!dialog, x, y },
    ];
  });
}

/** Why the screen isn't at rest, or null: something loads, or there is nothing on it. */
export const unrestOf = (page: Page): Promise<string | null> =>
  page.evaluate(() => {
    /** In the browser's window, and on the screen in front: those below it have no boxes, or are inert. */
    const isInSight = (element: Element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect();
      const [x, y] = [(left + right) / 2, (top + bottom) / 2];
      return (
        Math.min(x, y) >= 0 &&
        x < innerWidth &&
        y < innerHeight &&
        !element.closest('[inert]') &&
        element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
      );
    };
    // One with a value tells how far the user has come. A browser's spinner has a maximum, too.
    const loaders = document.querySelectorAll('[role=progressbar]:not([aria-valuenow]), [aria-busy=true]');
    const loader = [...loaders].find(isInSight);
    if (loader) return `it still loads: ${loader.outerHTML.slice(0, 300)}`;

    const hasText = ({ childNodes }: Element) =>
      [...childNodes].some(({ nodeType, nodeValue }) => nodeType === Node.TEXT_NODE && nodeValue?.trim());
    // The tab bar stands below a blank screen as well.
    const isDrawn = [...document.querySelectorAll('#root *')].some(
      (element) =>
        (element.matches('img, svg, canvas, iframe') || hasText(element)) &&
        !element.closest('[role=tablist]') &&
        isInSight(element),
    );
    return isDrawn ? null : 'it is blank';
  });
