import { Image } from 'expo-image';
import { useEffect, useRef, useState } from 'react';
import { Networking, StyleSheet } from 'react-native';
import WebView from 'react-native-webview';
import { forgetSites } from './pageView/forgetSites';

let sweep = () => {};

/** Deletes what pages and pictures have left on the device, but for the cookies of pages on iOS, which no library deletes. */
export async function clearWebContent(): Promise<void> {
  sweep();
  forgetSites();
  // Android keeps those of pages with the app's own.
  Networking.clearCookies(() => {});
  await Promise.all([Image.clearDiskCache(), Image.clearMemoryCache()]);
}

/**
 * Only a web view can empty the cache that all of them share, so an empty one comes for a moment. Stands once in the app,
 * where no reboot ends it.
 */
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
