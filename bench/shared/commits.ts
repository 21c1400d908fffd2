import type { Page } from '@playwright/test';

/** What a commit of React drew: the names of its components, each as often as it was drawn. */
type Commit = string[];

declare global {
  var commits: Commit[];
  var __REACT_DEVTOOLS_GLOBAL_HOOK__: {
    supportsFiber: boolean;
    renderers: Map<number, unknown>;
    inject(): number;
    onCommitFiberUnmount(): void;
    onCommitFiberRoot(id: number, root: { current: unknown }): void;
  };
}

/** Notes what React draws from the next load of the page on. React tells such a hook in a published build too. */
export const noteCommits = (page: Page) => page.addInitScript(hookIntoReact);

/** The components that were drawn since the last call. */
export const takeDrawn = (page: Page): Promise<Commit> => page.evaluate(() => globalThis.commits.splice(0).flat());

function hookIntoReact() {
  interface Fiber {
    type: unknown;
    flags: number;
    child: Fiber | null;
    sibling: Fiber | null;
    alternate: Fiber | null;
  }
  const visit = (fiber: Fiber, commit: Commit) => {
    // React marks what it draws.
    if (typeof fiber.type === 'function' && fiber.flags & 1) commit.push(fiber.type.name);
    // What a commit leaves alone stays the same object, with its old marks.
    if (fiber.alternate && fiber.alternate.child === fiber.child) return;
    for (let child = fiber.child; child; child = child.sibling) visit(child, commit);
  };
  globalThis.commits = [];
  globalThis.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    renderers: new Map(),
    inject: () => 1,
    onCommitFiberUnmount() {},
    onCommitFiberRoot: (_id, root) => {
      const commit: Commit = [];
      visit(root.current as Fiber, commit);
      if (commit.length > 0) globalThis.commits.push(commit);
    },
  };
}
