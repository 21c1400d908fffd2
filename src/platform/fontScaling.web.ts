/** Browsers scale whole pages. */
export function ignoreFontScaling(): void {}
