/*
 * Keeps a page, its loader and its error view in step through one load state, which starts as
 * running. The page's events move it to ended or to the failure itself, and a reload sets it back.
 * A page whose process ends is reloaded without asking.
 */
import { useImperativeHandle, useRef, useState } from 'react';
import { PageView } from '@/platform/PageView';
import type { PageFailure, PageViewHandle, PageViewProps } from '@/platform/pageView/types';
import { WebViewErrorComponent } from './WebViewErrorComponent';
import { WebViewLoader } from './WebViewLoader';

/** A page under its loader, or under what says that it couldn't be fetched and tries again. */
export function CoveredPage({ ref, onLoadEnd, onFailure, ...props }: Omit<PageViewProps, 'onProcessEnd'>) {
  const page = useRef<PageViewHandle>(null);
  // One value instead of two flags: with a failure object the loader is gone and the error view
  // shows, so the two can't be up together.
  const [load, setLoad] = useState<'running' | 'ended' | PageFailure>('running');
  useImperativeHandle(ref, () => page.current!);
  const reload = () => {
    // Set first, so the error view gives way to the loader before the page starts again.
    setLoad('running');
    page.current?.reload();
  };
  return (
    <>
      <PageView
        {...props}
        ref={page}
        onLoadEnd={() => {
          setLoad('ended');
          onLoadEnd?.();
        }}
        onFailure={(failure) => {
          setLoad(failure);
          onFailure?.(failure);
        }}
        onProcessEnd={reload}
      />
      <WebViewLoader loaded={load !== 'running'} size="large" />
      {typeof load === 'object' ? (
        <WebViewErrorComponent errorCode={load.code} errorDesc={load.description} onReload={reload} hasHeader={false} />
      ) : null}
    </>
  );
}
