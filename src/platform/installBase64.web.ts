/** A browser's engine is fast enough as it is. */
export function installBase64(): void {}
