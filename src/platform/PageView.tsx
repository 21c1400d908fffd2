import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import WebView, { type WebViewMessageEvent } from 'react-native-webview';
import { isAndroid } from './os';
import { markedScript, onlyInDocument, readGreeting } from './pageView/documentMarks';
import { forgettingScripts } from './pageView/forgetSites';
import { unsupportedAddress, webOriginOf } from './pageView/scripts';
import type { PageViewProps } from './pageView/types';

/** A web page inside the app. Fills its parent. */
export function PageView({
  ref,
  source: { uri },
  title,
  beforeLoad = [],
  afterLoad,
  guard,
  onAddress,
  onMessage,
  onLoadStart,
  onLoadEnd,
  onFailure,
  onProcessEnd,
  ...settings
}: PageViewProps) {
  const view = useRef<WebView<object>>(null);
  const shown = useRef<string | null>(null);
  /** iOS names a load before it begins, and says nothing if it ends in a download, in another app or in a stop. */
  const coming = useRef<string | null>(null);
  /** By origin: embedded frames post too, and mustn't speak for the page around them. */
  const marks = useRef(new Map<string, string>());
  const canGoBack = useRef(false);
  const isDead = useRef(false);
  const [forgetting] = useState(forgettingScripts);
  // Android can't use a view again whose process has ended. A new one goes on where that one was.
  const [revival, setRevival] = useState({ count: 0, of: uri, at: uri });

  // Android would load any source unasked, and iOS takes one without a host for a file and raises.
  const isLoadable = webOriginOf(uri) !== null;
  const refuse = useEffectEvent(() => onFailure?.(unsupportedAddress));
  useEffect(() => {
    if (!isLoadable) refuse();
  }, [isLoadable]);

  useImperativeHandle(ref, () => ({
    canGoBack: () => canGoBack.current,
    goBack: () => view.current?.goBack(),
    goForward: () => view.current?.goForward(),
    stopLoading: () => view.current?.stopLoading(),
    injectJavaScript: (script) => view.current?.injectJavaScript(script),
    reload() {
      if (!isLoadable) return onFailure?.(unsupportedAddress);
      if (!isDead.current) return view.current?.reload();
      isDead.current = false;
      const at = shown.current ?? uri;
      setRevival(({ count }) => ({ count: count + 1, of: uri, at }));
    },
  }));

  const arrive = (address: string) => {
    if (address === coming.current) coming.current = null;
    if (address === shown.current) return;
    shown.current = address;
    onAddress?.(address);
  };

  const start = (address: string) => {
    if (isAndroid) arrive(address);
    else coming.current = address;
  };

  const hear = ({ nativeEvent: { data: text, url } }: WebViewMessageEvent) => {
    const origin = webOriginOf(url);
    if (!origin || typeof text !== 'string') return;
    const greeted = readGreeting(text);
    if (greeted !== null) {
      marks.current.set(origin, greeted);
      if (coming.current && webOriginOf(coming.current) === origin) arrive(coming.current);
      return;
    }

    const address = shown.current ?? uri;
    if (origin !== webOriginOf(address)) return;
    arrive(address);
    const mark = marks.current.get(origin);
    const reply = (script: string) => {
      if (mark) view.current?.injectJavaScript(onlyInDocument(origin, mark, script));
    };
    onMessage?.({ text, origin, address, reply });
  };

  if (!isLoadable) return null;
  return (
    <WebView<object>
      {...fixedSettings}
      {...settings}
      key={revival.count}
      ref={view}
      source={{ uri: revival.of === uri ? revival.at : uri }}
      accessibilityLabel={title}
      style={styles.view}
      injectedJavaScriptBeforeContentLoaded={markedScript([...forgetting, ...beforeLoad])}
      injectedJavaScript={afterLoad}
      // Only iOS says which frame asks.
      onShouldStartLoadWithRequest={({ url, isTopFrame }) => isTopFrame === false || guard(url, shown.current ?? uri)}
      onLoadStart={({ nativeEvent: { url, loading } }) => {
        start(url);
        // Android also says this of a move within the page, which no end follows.
        if (loading || !isAndroid) onLoadStart?.();
      }}
      onNavigationStateChange={(state) => {
        canGoBack.current = state.canGoBack;
      }}
      onLoadProgress={({ nativeEvent: { progress, url } }) => isAndroid && progress === 1 && arrive(url)}
      onMessage={hear}
      onLoad={({ nativeEvent: { url, loading } }) => {
        // A page could pass for any site by beginning a load of it. Android says this of a load that was given up, too, and iOS
        // of the page's own moves, with the address that is coming.
        const isThere = !isAndroid && (!loading || webOriginOf(url) === webOriginOf(shown.current ?? uri));
        if (isThere) arrive(url);
        onLoadEnd?.();
      }}
      onError={({ nativeEvent: { domain, code, description } }) => onFailure?.({ domain, code, description })}
      onContentProcessDidTerminate={() => onProcessEnd?.()}
      onRenderProcessGone={() => {
        isDead.current = true;
        onProcessEnd?.();
      }}
      renderError={nothing}
      renderLoading={nothing}
    />
  );
}

const nothing = () => <View />;

const fixedSettings = {
  // What this list refuses, the library hands to the system without asking the guard.
  originWhitelist: ['*'],
  setSupportMultipleWindows: false,
  // Android's view says yes by itself, and tells every page once the app has asked for the place to find a Ledger.
  geolocationEnabled: false,
  allowFileAccessFromFileURLs: false,
  allowUniversalAccessFromFileURLs: false,
  autoManageStatusBarEnabled: false,
  allowsInlineMediaPlayback: true,
  keyboardDisplayRequiresUserAction: false,
  bounces: false,
  // iOS's "normal". Android takes numbers only.
  decelerationRate: isAndroid ? undefined : 0.998,
  contentInset: { top: 0, bottom: 0 },
};

const styles = StyleSheet.create({ view: { backgroundColor: 'transparent' } });
