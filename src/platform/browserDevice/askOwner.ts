import { showSystemSheet } from './systemSheet';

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
    const close = (answer: Answer | 'cancelled') => {
      document.removeEventListener('visibilitychange', leave);
      removeSheet();
      resolve(answer);
    };
    // A phone takes its window away when the user leaves the app.
    const leave = () => {
      if (document.visibilityState === 'hidden') close('cancelled');
    };
    document.addEventListener('visibilitychange', leave);
    const removeSheet = showSystemSheet({
      title: 'Device confirmation',
      notes: [purpose],
      buttons: answers.map((answer) => ({
        text: buttons[answer],
        isMain: answer === 'confirmed',
        onPress: () => close(answer),
      })),
      onDismiss: () => close('cancelled'),
    });
  });
}
