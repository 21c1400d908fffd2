/** A tab of its own, which can't reach back to the app's window. */
export async function openBrowserSheet(url: string): Promise<void> {
  window.open(url, '_blank', 'noopener');
}
