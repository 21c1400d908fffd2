/*
 * Catches what a screen throws while it is drawn and puts a failure view in its place, with a way
 * back if there is one.
 */
import { NavigationContext } from '@react-navigation/native';
import { type ReactNode, use } from 'react';
import { ErrorBoundary } from '@/core/lifecycle/ErrorBoundary';
import { useCanGoBack } from '@/ui/components/useCanGoBack';
import { Failure } from '@/ui/feedback/Failure';

/** A screen that can't be drawn says so, and leaves the others standing. */
export function ScreenBoundary({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary place="screen:draw" fallback={(error) => <ScreenFailure error={error} />}>
      {children}
    </ErrorBoundary>
  );
}

export function ScreenFailure({ error }: { error: unknown }) {
  const navigation = use(NavigationContext);
  // The hook runs on each render, whatever it returns; with nothing to go back to, no handler is
  // passed.
  return <Failure error={error} onBack={useCanGoBack() ? () => navigation?.goBack() : undefined} />;
}
