/** Phones play an entrance once. */
export function playEntrancesOnce(): void {}
