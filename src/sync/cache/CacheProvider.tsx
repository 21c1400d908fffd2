import { IsRestoringProvider, QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useEffect, useState } from 'react';
import { queryClient } from './queryClient';
import { isCacheRestored, restoreCache } from './snapshot';

/** The query cache for everything below. Queries wait until the answers of the last run are back. */
export function CacheProvider({ children }: { children: ReactNode }) {
  const [isRestoring, setIsRestoring] = useState(() => !isCacheRestored());
  useEffect(() => {
    restoreCache().then(() => setIsRestoring(false));
  }, []);
  return (
    <QueryClientProvider client={queryClient}>
      <IsRestoringProvider value={isRestoring}>{children}</IsRestoringProvider>
    </QueryClientProvider>
  );
}
