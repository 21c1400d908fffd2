/** Ends when what is being drawn now is on the screen. For slow work that would hold it up. */
export const afterNextFrame = (): Promise<void> =>
  new Promise((done) => requestAnimationFrame(() => setTimeout(done, 0)));
