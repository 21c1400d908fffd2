import { useAtom } from 'jotai';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { originsToClearAtom } from '@/core/lifecycle/cardPage';
import { PageView } from '@/platform/PageView';
import { webOriginOf } from '@/platform/pageView/scripts';
import type { PageViewProps } from '@/platform/pageView/types';
import { outOfReach } from '@/ui/components/outOfReach';

const CLEARED = 'localStorageCleared';

/** A storage that raises holds nothing. */
const clearingScript = `try { localStorage.clear(); } catch (error) {}
window.ReactNativeWebView.postMessage('${CLEARED}');`;

interface HiddenCardPageProps extends Pick<PageViewProps, 'onFailure' | 'webviewDebuggingEnabled'> {
  endpoint: string;
}

/** The web app's root page, unseen and without interfaces. It clears the origin's local storage when that is wished. */
export function HiddenCardPage({ endpoint, ...pageProps }: HiddenCardPageProps) {
  const [toClear, setToClear] = useAtom(originsToClearAtom);
  const mustClear = toClear.includes(endpoint);
  const origin = webOriginOf(endpoint) ?? '';

  // A page that has read the old data could write it back. So each wish gets a new one, cleared before its own scripts.
  const [wish, setWish] = useState({ count: 0, stands: mustClear });
  if (wish.stands !== mustClear) setWish({ count: wish.count + Number(mustClear), stands: mustClear });

  return (
    <View style={styles.hidden} {...outOfReach(true)}>
      <PageView
        key={wish.count}
        source={{ uri: endpoint }}
        guard={(target) => webOriginOf(target) === origin}
        beforeLoad={mustClear ? [{ text: clearingScript, origin }] : []}
        onMessage={(message) => {
          if (message.text !== CLEARED || message.origin !== origin) return;
          setToClear((origins) => origins.filter((other) => other !== endpoint));
        }}
        {...pageProps}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  hidden: { position: 'absolute', width: 0, height: 0, opacity: 0, overflow: 'hidden' },
});
