/**
 * The one way to Solana's libraries, which are half a megabyte. With a second `import()` that reaches them, the bundler
 * would put them into a file that is loaded at the start.
 */
// biome-ignore lint/style/noRestrictedImports: this is that way
export const loadKit = () => import('./kit/transactions');

export type Kit = Awaited<ReturnType<typeof loadKit>>;
