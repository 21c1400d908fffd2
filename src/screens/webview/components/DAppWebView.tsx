/*
 * Joins a page view to the state that the page itself can steer: its options, main button, status
 * bar colour and cover. Messages and addresses from the page go to the host, which shares one
 * state object with this component, and the observables bring the changes back into the render.
 * Above the page lie the main button, the loader and the error view, shown according to that
 * state. Loading ends either after a settling time or, with the emitter in use, when something
 * else marks the page as loaded.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type HostInstance, StyleSheet, View } from 'react-native';
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { domainOf } from '@/core/links/domains';
import type { NavigationOptions, WebViewProps } from '@/navigation/params/webview';
import { isAndroid } from '@/platform/os';
import { PageView } from '@/platform/PageView';
import type { PageViewHandle, PageViewProps } from '@/platform/pageView/types';
import { HeaderRow } from '@/ui/components/HeaderRow';
import { useKeyboardOverlap } from '@/ui/components/useKeyboardOverlap';
import { useObservable } from '@/ui/feedback/observable';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { isAllowedDomain } from '../data/allowedDomains';
import { createHostState, settlingTime } from '../data/hostState';
import { checkLocalStorageScript } from '../data/interfaces/checkLocalStorageScript';
import { pageScripts } from '../data/interfaces/pageScripts';
import { followQuery } from '../data/messages/queryApi';
import { type PageChannels, routeMessage } from '../data/messages/routeMessage';
import { usePageBackKey } from '../data/usePageBackKey';
import { usePageHost } from '../data/usePageHost';
import { MainButtonLayer } from './DappMainButton';
import { WebViewErrorComponent } from './WebViewErrorComponent';
import { WebViewLoader } from './WebViewLoader';

export interface DAppWebViewProps
  extends WebViewProps,
    PageChannels,
    Pick<PageViewProps, 'source' | 'title' | 'guard'> {
  ref?: Ref<PageViewHandle>;
  defaultNavigationOptions?: Partial<NavigationOptions>;
  /** The page's address steers the view. */
  useQueryAPI?: boolean;
  /** The banner or listing that led here. The page may have it hidden. */
  refId?: string;
  /** Behind a page that has no background of its own. */
  pageColor?: string;
  /** Something else of the screen lies over it, and gets the back key. */
  isCovered?: boolean;
}

/** A web app inside the wallet, with the interfaces that its opener switches on. Fills its parent. */
export function DAppWebView({ ref, ...props }: DAppWebViewProps) {
  const { source, loader, onContentProcessDidTerminate } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const frame = useRef<HostInstance>(null);
  const keyboard = useKeyboardOverlap(frame);
  const page = useRef<PageViewHandle>(null);
  // Created once per mount. The default options are therefore read at the start, and a later
  // change of that prop has no effect here.
  const [state] = useState(() => createHostState(props.defaultNavigationOptions));
  const host = usePageHost(source.uri, props, state);
  // A failed load sets loaded as well as failure. That takes the loader away and leaves the error
  // view alone on top.
  const { loaded, failure, isOnAllowedDomain, statusBarColor } = useObservable(state.view);
  const { backPolicy, lockScroll, showKAV } = useObservable(state.options);
  // Later spreads win: the device's insets, then 16 at the bottom on Android, then what the caller
  // gives. With a bottom inset of 48, Android ends up with 16 unless the caller sets another
  // value.
  const safeArea = { ...insets, ...(isAndroid && { bottom: 16 }), ...props.defaultSafeArea };

  // The opener gets the page's own handle, while the local ref stays in use for going back and
  // reloading.
  useImperativeHandle(ref, () => page.current!);

  usePageBackKey(() => {
    // False leaves the press to what lies over the view.
    if (props.isCovered) return false;
    // Before the page has loaded or failed, the close policy does nothing but hold the key.
    if (backPolicy === 'back') page.current?.goBack();
    else if (backPolicy === 'close' && loaded) host.close();
    // These three policies use up the press even where nothing happened: lock does no more than
    // that. With another policy the press is passed on.
    return ['back', 'close', 'lock'].includes(backPolicy);
  });

  // Runs for each address that the page reports. The strip with the back button depends on the
  // domain of the current address, so it comes and goes as the user moves between hosts.
  const arrive = (url: string) => {
    state.view.dispatch({ isOnAllowedDomain: isAllowedDomain(domainOf(url)) });
    props.onNavigationStateChange?.({ url });
    if (props.useQueryAPI) followQuery(url, host);
  };
  const settle = async () => {
    state.view.dispatch({ failure: undefined });
    // The settling time is awaited before the timer is set, so the cover stays for both. With the
    // emitter in use the end of loading doesn't lift it.
    if (!props.useEmitter) setTimeout(host.setLoaded, await settlingTime());
  };
  // Brings the loader back and hides the main button, which belonged to the page that ended. The
  // reload is not done here; the caller's handler is told, if there is one.
  const coverDeadPage = () => {
    state.view.dispatch({ loaded: false });
    state.mainButton.dispatch({ type: 'hide' });
    onContentProcessDidTerminate?.();
  };
  // Clearing the failure together with loaded swaps the error view for the loader in one step.
  const reload = () => {
    state.view.dispatch({ loaded: false, failure: undefined });
    // A caller that handles an ended process restarts the page its own way here too. Otherwise the
    // page view reloads itself.
    if (onContentProcessDidTerminate) onContentProcessDidTerminate();
    else page.current?.reload();
  };

  // On Android the keyboard shrinks the page by this margin, and the main button subtracts it
  // again. With a keyboard of 300, the button's offset is 300 - 300 = 0 on Android and 300 - 0 =
  // 300 on iOS. With no keyboard it is the bottom inset.
  const room = { marginTop: props.useStatusBar ? 0 : safeArea.top, marginBottom: isAndroid ? keyboard : 0 };

  // While the error view is up, the page beneath is hidden from screen readers, which would
  // otherwise still find it. The frame's ref serves to measure how far the keyboard reaches into
  // it.
  return (
    <View ref={frame} style={[styles.fill, { backgroundColor: theme.backgroundPrimary }]}>
      {/* A page on iOS moves the field that is typed in by itself. */}
      <View style={[styles.fill, room]} aria-hidden={!!failure}>
        {isOnAllowedDomain ? (
          <Animated.View entering={FadeInUp} exiting={FadeOutDown} style={styles.strip}>
            <HeaderRow onBackPressed={() => page.current?.goBack()} style={styles.stripHeader} />
          </Animated.View>
        ) : null}
        <View style={[styles.page, { backgroundColor: props.pageColor ?? theme.surfaceOnBg }]}>
          <PageView
            ref={page}
            source={source}
            title={props.title}
            guard={props.guard}
            beforeLoad={pageScripts(source.uri, props, safeArea, props)}
            afterLoad={checkLocalStorageScript}
            scrollEnabled={props.scrollEnabled ?? !lockScroll}
            hideKeyboardAccessoryView={!showKAV}
            allowsBackForwardNavigationGestures={props.allowsBackForwardNavigationGestures}
            webviewDebuggingEnabled={props.webviewDebuggingEnabled}
            onAddress={arrive}
            onMessage={(message) => routeMessage(message, host, props)}
            onLoadEnd={settle}
            onFailure={(failure) => state.view.dispatch({ failure, loaded: true })}
            onProcessEnd={coverDeadPage}
          />
        </View>
        <MainButtonLayer state={state.mainButton} bottom={keyboard ? keyboard - room.marginBottom : insets.bottom} />
      </View>
      {/* Android no longer lets an app colour the bar itself. */}
      {statusBarColor ? (
        <View style={[styles.statusBar, { height: safeArea.top, backgroundColor: statusBarColor }]} />
      ) : null}
      {loader ? loader({ loaded }) : <WebViewLoader loaded={loaded} />}
      {failure ? (
        <WebViewErrorComponent
          errorCode={failure.code}
          errorDesc={failure.description}
          onReload={reload}
          top={safeArea.top}
        />
      ) : null}
    </View>
  );
}

/**
 * The coloured strip over the status bar lies on top of the page, so it has to let touches
 * through.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: { flex: 1, marginTop: isAndroid ? 8 : 0 },
  strip: { height: 88 },
  stripHeader: { paddingTop: 32, paddingHorizontal: 16 },
  statusBar: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
});
