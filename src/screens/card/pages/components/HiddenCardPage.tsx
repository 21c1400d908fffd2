import { useAtom } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { originsToClearAtom } from '@/core/lifecycle/cardPage';
import { PageView } from '@/platform/PageView';
import { isAt, webOriginOf } from '@/platform/pageView/scripts';
import type { PageViewHandle, PageViewProps } from '@/platform/pageView/types';
import { outOfReach } from '@/ui/components/outOfReach';

const CLEARED = 'localStorageCleared';

/** A storage that raises holds nothing. */
const clearingScript = (origin: string) => `if (${isAt(origin)}) {
  try { localStorage.clear(); } catch (error) {}
  window.ReactNativeWebView.postMessage('${CLEARED}');
}
true;`;

interface HiddenCardPageProps extends Pick<PageViewProps, 'onFailure'> {
  endpoint: string;
}

/** The web app's root page, unseen and without interfaces. It clears the origin's local storage when that is wished. */
export function HiddenCardPage({ endpoint, onFailure }: HiddenCardPageProps) {
  const page = useRef<PageViewHandle>(null);
  const [toClear, setToClear] = useAtom(originsToClearAtom);
  const [loads, setLoads] = useState(0);
  const origin = webOriginOf(endpoint) ?? '';

  useEffect(() => {
    if (loads > 0 && toClear.includes(endpoint)) page.current?.injectJavaScript(clearingScript(origin));
  }, [loads, toClear, endpoint, origin]);

  return (
    <View style={styles.hidden} {...outOfReach(true)}>
      <PageView
        ref={page}
        source={{ uri: endpoint }}
        guard={(target) => webOriginOf(target) === origin}
        onLoadEnd={() => setLoads((count) => count + 1)}
        onMessage={(message) => {
          if (message.text !== CLEARED || message.origin !== origin) return;
          setToClear((origins) => origins.filter((other) => other !== endpoint));
        }}
        onFailure={onFailure}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  hidden: { position: 'absolute', width: 0, height: 0, opacity: 0, overflow: 'hidden' },
});
