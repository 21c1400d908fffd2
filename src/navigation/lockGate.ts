import type { NavigationAction, NavigationState, Router } from '@react-navigation/native';
import { navigationRef } from './navigationRef';
import type { RouteName } from './routes';

const lockRoutes: ReadonlySet<string> = new Set<RouteName>(['AppAuth', 'AppStartAuth']);

let isOpening = false;
let waitingMoves: NavigationAction[] = [];
let waitingForOpening: (() => void)[] = [];
const unlockListeners = new Set<() => void>();
let locks = 0;
const lockListeners = new Set<() => void>();

/** Whether an unlock screen stands in the root stack. */
export const isLocked = (state: NavigationState | undefined) =>
  !!state?.routes.some(({ name }) => lockRoutes.has(name));

/** What the root stack's router does otherwise. Every move of the stack passes here, whoever makes it. */
export function gatedRouter<State extends NavigationState, Action extends NavigationAction>(
  original: Router<State, Action>,
): Partial<Router<State, Action>> {
  return {
    getStateForAction(state, action, options) {
      const changesNoScreen = action.type === 'SET_PARAMS' || action.type === 'REPLACE_PARAMS';
      if (isOpening || changesNoScreen || !isLocked(state)) return original.getStateForAction(state, action, options);
      if (mayWait(state, action)) waitingMoves.push(action);
      return state;
    },
    // A move inside a nested navigator brings its route to the front, and would take the lock screen away.
    getStateForRouteFocus: (state, key) =>
      isLocked(state) && !isOpening ? state : original.getStateForRouteFocus(state, key),
  };
}

function mayWait(state: NavigationState, { type, source, payload }: NavigationAction): boolean {
  // The back key and Escape mean the screen that is seen.
  if (type === 'GO_BACK' && !source) return false;
  const opensLock = payload && 'name' in payload && lockRoutes.has(String(payload.name));
  return !opensLock && !state.routes.some(({ key, name }) => key === source && lockRoutes.has(name));
}

/** Puts the unlock screen over whatever is open. */
export function lock(navigation: { navigate(route: 'AppAuth'): void }): void {
  navigation.navigate('AppAuth');
  locks++;
  for (const listener of lockListeners) listener();
}

/** How often the app has locked since it started. */
export const countLocks = (): number => locks;

/** Hears each time that the app locks. Returns the end of listening. */
export function onLock(listener: () => void): () => void {
  lockListeners.add(listener);
  return () => lockListeners.delete(listener);
}

/** The one way past the unlock screen: `move` takes it off the stack. Then the moves run that have waited. */
export function unlock(move: () => void): void {
  isOpening = true;
  try {
    move();
  } finally {
    isOpening = false;
  }
  if (isLocked(navigationRef.getRootState())) return;

  const moves = waitingMoves;
  const waiting = waitingForOpening;
  waitingMoves = [];
  waitingForOpening = [];
  for (const action of moves) run(action);
  for (const open of waiting) open();
  for (const listener of unlockListeners) listener();
}

/** Only the root stack gets the move: those below it have had their turn. */
function run(action: NavigationAction): void {
  const stack = navigationRef.getRootState();
  const isOwnScreen = stack?.routes.some(({ key }) => key === action.source);
  navigationRef.dispatch({ ...action, target: stack?.key, source: isOwnScreen ? action.source : undefined });
}

/** Runs something at once, or as soon as no unlock screen is open: after the moves that have waited for that. */
export function whenOpen(run: () => void): void {
  if (isLocked(navigationRef.isReady() ? navigationRef.getRootState() : undefined)) waitingForOpening.push(run);
  else run();
}

/** Resolves once no unlock screen is open. */
export const opened = (): Promise<void> => new Promise(whenOpen);

/** Hears each unlock, after the moves that waited. Returns the end of listening. */
export function onUnlock(listener: () => void): () => void {
  unlockListeners.add(listener);
  return () => unlockListeners.delete(listener);
}

/** What waits belongs to a tree that is gone. */
export function emptyLockGate(): void {
  isOpening = false;
  waitingMoves = [];
  waitingForOpening = [];
}
