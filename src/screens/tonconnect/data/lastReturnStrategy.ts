/** Forgets how to return to the web app that asked last. */
export function clearLastReturnStrategy(): void {}
