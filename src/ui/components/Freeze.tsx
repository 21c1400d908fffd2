import { createContext, type ReactNode, Suspense, useContext } from 'react';

interface FreezeProps {
  freeze: boolean;
  children: ReactNode;
}

/** Hides its children while `freeze` is set, and draws none of them anew. Their state stays. */
export const Freeze = ({ freeze, children }: FreezeProps) => (
  <Suspense>
    <Still freeze={freeze}>{children}</Still>
  </Suspense>
);

// biome-ignore lint/suspicious/noThenProperty: a real promise would hold on to all that has ever waited for it
const never = { then() {} };
const nothing = createContext(null);

function Still({ freeze, children }: FreezeProps) {
  // React 19.3 notes a change of prices, theme or any other context for the children only if what suspends reads one too.
  useContext(nothing);
  if (freeze) throw never;
  return children;
}
