/**
 * A browser plays an entrance again when a covered screen comes back, and so does the library when a tab that stood still
 * goes on. An element that has come in stays: only the names of entrances mean nothing to it any more. The library takes a
 * tab that comes to a stand for gone, and would show it again only at the start of the entrance.
 */
export function playEntrancesOnce(): void {
  const rule = document.createElement('style');
  rule.textContent =
    '[data-entered]:is([style*="FadeIn"], [style*="SlideIn"]) { animation-name: none !important; visibility: inherit !important }';
  document.head.append(rule);
  document.addEventListener('animationend', ({ target }) => {
    (target as HTMLElement).dataset.entered = '';
  });
}
