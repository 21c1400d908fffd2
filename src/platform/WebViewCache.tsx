import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import WebView from 'react-native-webview';

let sweep = () => {};

/** Empties the cache that all web views of the app share. */
export const clearWebViewCache = (): void => sweep();

/** Only a web view can do that, so an empty one comes for a moment. Stands once in the app, where no reboot ends it. */
export function WebViewCacheSweeper() {
  const view = useRef<WebView<object>>(null);
  const [isAsked, setAsked] = useState(false);
  useEffect(() => {
    sweep = () => setAsked(true);
  }, []);
  if (!isAsked) return null;

  const finish = () => {
    view.current?.clearCache(true);
    setAsked(false);
  };
  return <WebView<object> ref={view} source={{ html: '' }} onLoadEnd={finish} containerStyle={styles.hidden} />;
}

const styles = StyleSheet.create({ hidden: { position: 'absolute', width: 1, height: 1, opacity: 0 } });
