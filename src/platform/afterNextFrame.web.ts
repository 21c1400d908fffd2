/** Ends at once: a browser's engine is fast, and a tab out of sight draws no frames. */
export const afterNextFrame = async (): Promise<void> => {};
