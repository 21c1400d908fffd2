let listeners: (() => boolean)[] = [];

/** Escape does what the back key does on a phone. */
export function onBackKey(listener: () => boolean): () => void {
  if (listeners.length === 0) {
    // On its way down: a text field keeps its keys to itself.
    window.addEventListener('keydown', leaveField, true);
    window.addEventListener('keydown', press);
  }
  listeners = [listener, ...listeners];
  return () => {
    listeners = listeners.filter((other) => other !== listener);
    if (listeners.length > 0) return;
    window.removeEventListener('keydown', leaveField, true);
    window.removeEventListener('keydown', press);
  };
}

const isEscape = (event: KeyboardEvent) => event.key === 'Escape' && !event.isComposing;
const isField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** A phone first puts its keyboard away. */
function leaveField(event: KeyboardEvent): void {
  if (isEscape(event) && isField(event.target)) event.target.blur();
}

function press(event: KeyboardEvent): void {
  // Whatever is open above the screens has had its turn.
  if (isEscape(event) && !event.defaultPrevented && !isField(event.target)) listeners.some((listener) => listener());
}
