import { buttonOf, sheetStyle, textOf } from './systemSheet';

/** What the test device has read from a command. */
export interface LedgerScreen {
  title: string;
  lines: readonly (readonly [label: string, value: string])[];
}

/**
 * Shows the display of the hardware wallet, outside the app. It isn't modal: a person can use the phone while the device
 * waits. Returns its end.
 */
export function showLedgerScreen({ title, lines }: LedgerScreen, onPress: (approve: boolean) => void): () => void {
  if (typeof document === 'undefined') return () => {};

  const display = document.createElement('div');
  display.setAttribute('role', 'dialog');
  display.setAttribute('aria-label', 'Ledger');
  display.style.cssText = sheetStyle + atTop;

  const list = textOf('dl', '', 'display:grid;grid-template-columns:auto 1fr;gap:4px 12px;margin:8px 0 4px');
  for (const [label, value] of lines) {
    list.append(textOf('dt', label, 'opacity:.65'), textOf('dd', value, 'margin:0;overflow-wrap:anywhere'));
  }
  const buttons = textOf('div', '', 'display:flex;gap:8px');
  buttons.append(
    buttonOf({ text: 'Reject', onPress: () => onPress(false) }),
    buttonOf({ text: 'Approve', isMain: true, onPress: () => onPress(true) }),
  );
  const heading = textOf('h2', title, 'margin:0;font-size:17px;font-weight:600');
  heading.append(textOf('span', 'Ledger', 'float:right;font-size:13px;font-weight:400;opacity:.65'));
  display.append(heading, list, buttons);
  document.body.append(display);
  return () => display.remove();
}

// A display of its own, dark in any theme. It leaves the screen's head, and so the way back, uncovered.
const atTop =
  ';color-scheme:dark;position:fixed;inset:72px 0 auto;z-index:2147483647;margin:0 auto;padding:16px;border-radius:20px;' +
  'font-size:13px;line-height:18px;text-align:left';
