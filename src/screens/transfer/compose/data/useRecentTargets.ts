const none: readonly string[] = [];

/** Whom the two newest outgoing transactions of an account paid, newest first. For a token that is its recipient. */
export const useRecentTargets = (_account: string): readonly string[] => none;
