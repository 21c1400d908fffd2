/*
 * Puts Intercom's chat behind the app's own `SupportChat` interface. One shared loader requires
 * the package, initializes it and starts its events before anyone gets the module. The one-off
 * actions go through `call`, which lends the loaded module to a piece of work and turns its
 * absence into an error. `onUnread` subscribes through the same loader, and joins a single query
 * for the count with the stream of changes.
 */
import type * as IntercomLibrary from '@intercom/intercom-react-native';
import { NativeEventEmitter, NativeModules } from 'react-native';
import { hasNativeModule, library } from './library';

export interface SupportUser {
  userId?: string;
  email?: string;
  phone?: string;
  name?: string;
  languageOverride?: string;
  customAttributes?: Record<string, string>;
}

/** Every call may fail. On a phone that doesn't have the service, all do. */
export interface SupportChat {
  login(user: SupportUser): Promise<void>;
  loginUnidentified(): Promise<void>;
  logout(): Promise<void>;
  open(space: 'home' | 'messages' | 'helpCenter'): Promise<void>;
  openComposer(message?: string): Promise<void>;
  openArticle(id: string): Promise<void>;
  logEvent(name: string, metadata?: Record<string, unknown>): Promise<void>;
  /** The number of unread conversations, now and whenever it changes. Returns the end of the subscription. */
  onUnread(listener: (count: number) => void): () => void;
}

type Intercom = typeof IntercomLibrary;

const intercom = library('supportChat', hasNativeModule('IntercomEventEmitter'), async ({ supportChat }) => {
  // The import above is of types alone and vanishes when compiled, so this `require` is what
  // evaluates the package, and only once the loader runs.
  const loaded: Intercom = require('@intercom/intercom-react-native');
  await loaded.default.initialize(supportChat.apiKey, supportChat.appId);
  // Android has one native listener for all subscribers, so it is never ended.
  loaded.default.bootstrapEventListeners();
  return loaded;
});

async function call(work: (library: Intercom) => Promise<unknown>): Promise<void> {
  // The work's own result is swapped for `true`. Otherwise a call that resolves to false or to
  // nothing would look like a build without the chat.
  const isDone = await intercom.ask((loaded) => work(loaded).then(() => true));
  if (!isDone) throw new Error('This build has no support chat');
}

export const supportChat: SupportChat = {
  login: (user) => call(({ default: chat }) => chat.loginUserWithUserAttributes(user)),
  loginUnidentified: () => call(({ default: chat }) => chat.loginUnidentifiedUser()),
  logout: () => call(({ default: chat }) => chat.logout()),
  // The names in `SupportChat.open` serve as keys of the library's `Space`, so they have to stay
  // spelled as they are there.
  open: (space) => call(({ default: chat, Space }) => chat.presentSpace(Space[space])),
  openComposer: (message) => call(({ default: chat }) => chat.presentMessageComposer(message)),
  openArticle: (id) =>
    call(({ default: chat, IntercomContent }) => chat.presentContent(IntercomContent.articleWithArticleId(id))),
  logEvent: (name, metadata) => call(({ default: chat }) => chat.logEvent(name, metadata)),
  onUnread: (listener) =>
    intercom.listen(({ default: chat, IntercomEvents }) => {
      // The query and the events race. If a change to 3 is heard while the query is still under
      // way, a late answer of 2 would put the listener back to an older count, so the first event
      // cancels the query's answer.
      let isFirstCountWanted = true;
      const changes = new NativeEventEmitter(NativeModules.IntercomEventEmitter).addListener(
        IntercomEvents.IntercomUnreadCountDidChange,
        (event) => {
          isFirstCountWanted = false;
          listener((event as { count?: number } | undefined)?.count ?? 0);
        },
      );
      // Asked only after subscribing, so that no change falls in between. If the query fails, the
      // listener hears nothing until the next change.
      chat.getUnreadConversationCount().then(
        (count) => isFirstCountWanted && listener(count),
        () => {},
      );
      return {
        remove() {
          // The query may still be under way, and its answer must not reach a listener that has
          // left.
          isFirstCountWanted = false;
          changes.remove();
        },
      };
    }),
};
