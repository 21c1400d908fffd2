/**
 * Sets one inline colour on both the root element and the body.
 */
export function setRootBackground(color: string | null) {
  document.documentElement.style.backgroundColor = color ?? '';
  document.body.style.backgroundColor = color ?? '';
}
