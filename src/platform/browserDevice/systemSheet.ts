export interface SheetButton {
  text: string;
  isMain?: boolean;
  onPress: () => void;
}

interface Sheet {
  title: string;
  notes: readonly string[];
  buttons: readonly SheetButton[];
  /** Escape, and whatever else closes a dialog of the browser. */
  onDismiss: () => void;
}

/** Shows a window that stands for one of the phone's own: outside the app, above everything. Returns its end. */
export function showSystemSheet({ title, notes, buttons, onDismiss }: Sheet): () => void {
  const dialog = document.createElement('dialog');
  dialog.style.cssText = sheetStyle;
  dialog.tabIndex = -1;
  dialog.setAttribute('aria-label', title);
  dialog.append(
    textOf('h2', title, heading),
    ...notes.map((text) => textOf('p', text, note)),
    ...buttons.map(buttonOf),
  );
  dialog.addEventListener('close', onDismiss);
  // The app behind must not take these keys for its own.
  dialog.addEventListener('keydown', (event) => event.stopPropagation());
  document.body.append(dialog);
  dialog.showModal();
  // Else the first button has it, and a key that was meant for the app presses it.
  dialog.focus();
  return () => dialog.remove();
}

export function buttonOf({ text, isMain, onPress }: SheetButton): HTMLElement {
  const element = textOf('button', text, isMain ? mainButton : otherButton);
  element.addEventListener('click', onPress);
  return element;
}

export function textOf(tag: string, text: string, style: string): HTMLElement {
  const element = document.createElement(tag);
  element.textContent = text;
  element.style.cssText = style;
  return element;
}

// It belongs to the system, so it follows the system's colours and not the app's.
export const sheetStyle =
  'color-scheme:light dark;box-sizing:border-box;width:min(100% - 24px,420px);margin:auto auto 12px;padding:24px 16px 16px;' +
  'border:0;outline:0;border-radius:28px;background:light-dark(#fff,#2b2b2e);color:light-dark(#111,#f4f4f5);' +
  'font:15px/20px system-ui,sans-serif;text-align:center;box-shadow:0 8px 40px rgb(0 0 0/.35)';
const heading = 'margin:0 0 4px;font-size:20px;line-height:26px;font-weight:600';
const note = 'margin:0 0 16px;overflow-wrap:anywhere;color:light-dark(#5c5c66,#a9a9b2)';
const button =
  'display:block;width:100%;min-height:44px;margin-top:8px;border:0;border-radius:14px;font:inherit;cursor:pointer;';
const mainButton = `${button}font-weight:600;background:light-dark(#111,#f4f4f5);color:light-dark(#fff,#111)`;
const otherButton = `${button}background:light-dark(#f0f0f3,#3a3a3e);color:inherit`;
