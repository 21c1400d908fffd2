/*
 * Gives everything below the provider a handle for showing one blocking loading card.
 * `createLoader` supplies the handle, an observable phase and a `dismiss` function; the provider
 * subscribes to the phase and draws a backdrop and a card for as long as it isn't `closed`. A
 * press on the backdrop calls `dismiss`, but only in the `dismissable` phase.
 */
import { createContext, type ReactNode, use, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { Press } from '../components/Press';
import { Spinner } from '../components/Spinner';
import { useOutOfReach } from '../components/useOutOfReach';
import { useTheme } from '../theme/ThemeProvider';
import { floating } from './floating';
import { createLoader, type LoaderHandle } from './loader';
import { useObservable } from './observable';
import { LoadingNote } from './WaitNote';

/**
 * The null default lets the hook tell a missing provider from a real loader.
 */
const LoaderContext = createContext<LoaderHandle | null>(null);

/**
 * Throws outside a `GlobalLoaderProvider`, so callers needn't check for null.
 */
export function useGlobalLoader(): LoaderHandle {
  const loader = use(LoaderContext);
  if (!loader) throw new Error('No loader found');
  return loader;
}

/** Dims and blocks its children while someone asks for it. */
export function GlobalLoaderProvider({ children }: { children: ReactNode }) {
  // The initializer runs once per mounted provider, and nothing replaces the state. The context
  // value therefore stays the same object, and a change of phase doesn't by itself render those
  // who only use the handle.
  const [{ phase: phases, loader, dismiss }] = useState(createLoader);
  const phase = useObservable(phases);
  const theme = useTheme();
  // Any phase but `closed` shows the card, including those in which the backdrop can't be pressed
  // yet.
  const isOpen = phase !== 'closed';
  // Spread onto the view around the children, not around the overlay, so the close button stays
  // usable while the children are blocked.
  const outOfReach = useOutOfReach(isOpen);
  return (
    <LoaderContext value={loader}>
      <View style={styles.fill} {...outOfReach}>
        {children}
      </View>
      {isOpen ? (
        <>
          <Animated.View entering={FadeIn.duration(400)} exiting={FadeOut.duration(250)} style={styles.overlay}>
            <Press
              role="button"
              label={t('common.close')}
              disabled={phase !== 'dismissable'}
              onPress={dismiss}
              pressedStyle={null}
              style={styles.fill}
            />
          </Animated.View>
          <Animated.View entering={FadeIn.duration(200)} exiting={FadeOut.duration(200)} style={styles.middle}>
            <View style={[styles.card, floating(theme), { backgroundColor: theme.backgroundPrimary }]}>
              <Spinner
                size={isIos ? 'large' : 64}
                color={isIos ? undefined : theme.accent}
                aria-label={t('common.loading')}
              />
              <LoadingNote />
            </View>
          </Animated.View>
        </>
      ) : null}
    </LoaderContext>
  );
}

/**
 * `middle` covers the whole backdrop to centre the card. Its `pointerEvents: 'none'` lets presses
 * through to the close button underneath, so a press on the card itself dismisses too.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  overlay: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.49)' },
  middle: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  card: {
    minWidth: 120,
    minHeight: 120,
    maxWidth: 240,
    padding: 20,
    gap: 12,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
