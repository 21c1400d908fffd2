import { QueryClient } from '@tanstack/react-query';

/**
 * The process's one query cache. Answers stay for ever and are fetched again only when they are invalidated, or when a
 * query asks for more.
 */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      gcTime: Number.POSITIVE_INFINITY,
      staleTime: Number.POSITIVE_INFINITY,
      refetchOnMount: false,
      refetchOnReconnect: false,
      refetchOnWindowFocus: false,
      retry: true,
    },
  },
});
