/** A browser can't keep a page out of screenshots. */
export async function toggleSecureScreen(_on = true): Promise<void> {}
