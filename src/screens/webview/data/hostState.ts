import { getPowerStateAsync } from 'expo-battery';
import type { NavigationOptions } from '@/navigation/params/webview';
import type { PageFailure } from '@/platform/pageView/types';
import { observable } from '@/ui/feedback/observable';
import { type MainButtonState, reduceMainButton } from './messages/mainButton';
import { reduceNavigationOptions } from './messages/navigationOptions';

/** A record that tells nobody of a change that changes nothing: pages repeat themselves, some at every frame. */
function record<State extends object, Action>(start: State, reduce: (state: State, action: Action) => State) {
  const { get, set, subscribe } = observable(start);
  const dispatch = (action: Action) => {
    const before = get();
    const next = reduce(before, action);
    if (Object.entries(next).some(([name, value]) => value !== before[name as keyof State])) set(next);
  };
  return { get, subscribe, dispatch };
}

interface ViewState {
  loaded: boolean;
  failure?: PageFailure;
  /** The page lies on one of the allowed outside domains. */
  isOnAllowedDomain?: boolean;
  statusBarColor?: string;
}

/** What a view keeps for as long as it is shown. A reload of its page resets none of it. */
export const createHostState = ({
  backPolicy = 'back',
  showKAV = false,
  lockScroll = false,
}: Partial<NavigationOptions> = {}) => ({
  view: record<ViewState, Partial<ViewState>>({ loaded: false }, (view, change) => ({ ...view, ...change })),
  mainButton: record({} as MainButtonState, reduceMainButton),
  options: record({ backPolicy, showKAV, lockScroll }, reduceNavigationOptions),
});

export type HostState = ReturnType<typeof createHostState>;

/** The milliseconds that a loaded page gets to draw itself. A phone that saves power takes longer. */
export async function settlingTime(): Promise<number> {
  try {
    const { lowPowerMode, batteryLevel } = await getPowerStateAsync();
    // The level comes as a 32-bit fraction, and as -1 where it is unknown.
    return lowPowerMode || !(Math.round(batteryLevel * 100) > 20) ? 300 : 200;
  } catch {
    return 200;
  }
}
