let listeners: (() => boolean)[] = [];

/** Escape does what the back key does on a phone. */
export function onBackKey(listener: () => boolean): () => void {
  if (listeners.length === 0) window.addEventListener('keydown', press);
  listeners = [listener, ...listeners];
  return () => {
    listeners = listeners.filter((other) => other !== listener);
    if (listeners.length === 0) window.removeEventListener('keydown', press);
  };
}

function press(event: KeyboardEvent): void {
  // Whatever is open above the screens has had its turn.
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
  const field = document.activeElement;
  // A phone first puts its keyboard away.
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) field.blur();
  else listeners.some((listener) => listener());
}
