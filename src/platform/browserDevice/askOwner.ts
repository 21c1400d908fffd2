/** What the person in front of the device does, by the text of the button. */
const buttons = {
  confirmed: 'Confirm',
  cancelled: 'Cancel',
  lockedOut: 'Too many tries',
  missing: 'Key is missing',
  invalidated: 'Biometrics changed',
} as const;
export type OwnerAnswer = keyof typeof buttons;

let answerWithoutPage = (): OwnerAnswer => 'confirmed';

/** Answers for the person where there is no page: unit tests. Returns the end of that. */
export function answerForOwner(answer: () => OwnerAnswer): () => void {
  const before = answerWithoutPage;
  answerWithoutPage = answer;
  return () => {
    answerWithoutPage = before;
  };
}

/**
 * Opens the window in which a phone's system asks for a finger or a face. It stands outside the app, above everything,
 * and its buttons are all that can come of it.
 */
export function askOwner<Answer extends OwnerAnswer>(
  purpose: string,
  answers: readonly Answer[],
): Promise<Answer | 'cancelled'> {
  if (typeof document === 'undefined') return Promise.resolve(answerWithoutPage() as Answer);

  return new Promise((resolve) => {
    const dialog = document.createElement('dialog');
    dialog.style.cssText = sheet;
    dialog.tabIndex = -1;
    dialog.setAttribute('aria-labelledby', 'device-confirmation');
    dialog.append(textOf('h2', 'Device confirmation', heading), textOf('p', purpose, note));
    dialog.querySelector('h2')!.id = 'device-confirmation';

    const close = (answer: Answer | 'cancelled') => {
      document.removeEventListener('visibilitychange', leave);
      dialog.remove();
      resolve(answer);
    };
    // A phone takes its window away when the user leaves the app.
    const leave = () => {
      if (document.visibilityState === 'hidden') close('cancelled');
    };
    document.addEventListener('visibilitychange', leave);
    for (const answer of answers) {
      const button = textOf('button', buttons[answer], answer === 'confirmed' ? mainButton : otherButton);
      button.addEventListener('click', () => close(answer));
      dialog.append(button);
    }
    // Escape, and whatever else closes a dialog of the browser.
    dialog.addEventListener('close', () => close('cancelled'));
    // The app behind must not take these keys for its own.
    dialog.addEventListener('keydown', (event) => event.stopPropagation());
    document.body.append(dialog);
    dialog.showModal();
    // Else the first button has it, and a key that was meant for the app confirms.
    dialog.focus();
  });
}

function textOf(tag: string, text: string, style: string): HTMLElement {
  const element = document.createElement(tag);
  element.textContent = text;
  element.style.cssText = style;
  return element;
}

// It belongs to the system, so it follows the system's colours and not the app's.
const sheet =
  'color-scheme:light dark;box-sizing:border-box;width:min(100% - 24px,420px);margin:auto auto 12px;padding:24px 16px 16px;' +
  'border:0;outline:0;border-radius:28px;background:light-dark(#fff,#2b2b2e);color:light-dark(#111,#f4f4f5);' +
  'font:15px/20px system-ui,sans-serif;text-align:center;box-shadow:0 8px 40px rgb(0 0 0/.35)';
const heading = 'margin:0 0 4px;font-size:20px;line-height:26px;font-weight:600';
const note = 'margin:0 0 16px;color:light-dark(#5c5c66,#a9a9b2)';
const button =
  'display:block;width:100%;min-height:44px;margin-top:8px;border:0;border-radius:14px;font:inherit;cursor:pointer;';
const mainButton = `${button}font-weight:600;background:light-dark(#111,#f4f4f5);color:light-dark(#fff,#111)`;
const otherButton = `${button}background:light-dark(#f0f0f3,#3a3a3e);color:inherit`;
