import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { PageFrame } from './pageView/PageFrame';
import type { PageViewProps } from './pageView/types';

/** The sandbox keeps the page from taking the app's place; its own origin keeps it out of the app's storage. */
export function PageView({ ref, ...props }: PageViewProps) {
  const { source, title, scrollEnabled = true } = props;
  const element = useRef<HTMLIFrameElement>(null);
  const frame = useRef<PageFrame>(null);
  const newestProps = useEffectEvent(() => props);

  useEffect(() => {
    const made = new PageFrame(element.current!, () => newestProps());
    frame.current = made;
    return () => made.close();
  }, []);
  useEffect(() => frame.current?.open(source.uri), [source.uri]);
  useEffect(() => frame.current?.letScroll(scrollEnabled), [scrollEnabled]);

  useImperativeHandle(
    ref,
    () => ({
      canGoBack: () => !!frame.current?.canGoBack,
      goBack: () => frame.current?.step(-1),
      goForward: () => frame.current?.step(1),
      stopLoading: () => frame.current?.run('window.stop();'),
      reload: () => frame.current?.reload(),
      injectJavaScript: (script) => frame.current?.run(script),
    }),
    [],
  );

  // No `name`: every later page of the frame could read it.
  return <iframe ref={element} title={title} sandbox="allow-scripts allow-same-origin allow-forms" style={fill} />;
}

const fill = { flex: 1, width: '100%', minHeight: 0, border: 0 };
