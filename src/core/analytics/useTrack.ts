import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import type { EventProperties, MixpanelEvent } from './events';
import { trackEvent, trackScreen } from './mixpanel';

/** Sends an event once, when the screen appears. */
export function useTrackEvent<Event extends MixpanelEvent>(
  event: Event,
  properties: EventProperties[Event],
  isTestnet: boolean,
): void {
  const track = useEffectEvent(() => trackEvent(event, properties, isTestnet));
  useEffect(() => {
    track();
  }, []);
}

/** Sends "screen" each time the calling screen comes to the front. */
export function useTrackScreen(screen: string, isTestnet: boolean, properties?: Record<string, unknown>): void {
  const isFocused = useIsFocused();
  const track = useEffectEvent(() => trackScreen(screen, properties, isTestnet));
  useEffect(() => {
    if (isFocused) track();
  }, [isFocused]);
}
