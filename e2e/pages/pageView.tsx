/*
 * Mounts one bare page view that is driven from outside through `globalThis.viewHook`: `show` sets
 * the source, and the callbacks append to two arrays.
 */
import { registerRootComponent } from 'expo';
import { createRef, useState } from 'react';
import { PageView } from '@/platform/PageView';
import type { PageMessage, PageScript, PageViewHandle } from '@/platform/pageView/types';

/** A bare `PageView`, and all that it reported. */
export interface ViewHook {
  show(uri: string, beforeLoad?: PageScript[]): void;
  view: { current: PageViewHandle | null };
  /** "address …", "asked …", "loaded", "failed" and "escape", in the order of their coming. */
  events: string[];
  messages: PageMessage[];
}

declare global {
  var viewHook: ViewHook;
}

const view = createRef<PageViewHandle>();
const events: string[] = [];
const messages: PageMessage[] = [];
addEventListener('keydown', ({ key }) => key === 'Escape' && events.push('escape'));

/**
 * The question is recorded before it is answered, so a refused target shows up in `events` as
 * well.
 */
function guard(target: string) {
  events.push(`asked ${target}`);
  return !target.includes('refused');
}

registerRootComponent(() => {
  const [shown, setShown] = useState<{ uri: string; beforeLoad?: PageScript[] }>();
  // Assigned anew at each render, but around the same ref and arrays, so whoever took them earlier
  // still sees later entries. Until `show` is called there is no source and nothing is drawn.
  globalThis.viewHook = { show: (uri, beforeLoad) => setShown({ uri, beforeLoad }), view, events, messages };
  return (
    shown && (
      <PageView
        ref={view}
        source={shown}
        beforeLoad={shown.beforeLoad}
        guard={guard}
        onAddress={(address) => events.push(`address ${address}`)}
        onMessage={(message) => messages.push(message)}
        onLoadEnd={() => events.push('loaded')}
        onFailure={() => events.push('failed')}
      />
    )
  );
});
