import { atomWithLazy } from 'jotai/utils';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import { isOwnerInUse, type LinkContext, openScreens, showError, withLoader } from '@/navigation/links/linkContext';
import { closeScreen } from '@/navigation/navigate';
import type { AskedByLink } from '@/navigation/params/transfer';
import type { RouteName } from '@/navigation/routes';

const confirmations: ReadonlySet<string> = new Set<RouteName>(['Transfer', 'SolanaTransfer', 'LedgerSignTransfer']);
/** What a form or a confirmation opens above itself: to have a field filled, or to explain something. */
const helpers: ReadonlySet<string> = new Set<RouteName>(['AddressBook', 'Assets', 'Scanner', 'Alert']);

/** The links that are being read, with the end of that. After a reboot they open nothing any more. */
const underWayAtom = atomWithLazy(() => new Map<LinkContext, Promise<unknown>>());

/**
 * For links that ask for a payment. One that is tapped again mustn't be paid twice: it opens nothing while its form or
 * confirmation is in front, and otherwise takes the place of its old form.
 */
export function openOnce<Link>(action: (resolved: Link, context: LinkContext) => unknown) {
  return async (resolved: Link, context: LinkContext): Promise<unknown> => {
    const { link, navigation } = context;
    if (!link) return action(resolved, context);

    const screens = openScreens(navigation).map(({ key, name, params }) => ({
      key,
      name,
      isOwn: (params as AskedByLink | undefined)?.link === link,
    }));
    if (screens.at(-1)?.isOwn) return;
    if (screens.some(({ name, isOwn }) => isOwn && confirmations.has(name))) {
      const isInFront = screens.findLast(({ name }) => !helpers.has(name))?.isOwn;
      return isInFront ? undefined : showError(context, t('transfer.outcome.earlierOpen'));
    }

    const underWay = rootStore().get(underWayAtom);
    const reading = [...underWay].find(([other]) => other.link === link && isOwnerInUse(other))?.[1];
    // The first tap says what has gone wrong.
    if (reading) return withLoader(context, () => reading.catch(() => {}));

    let isClosing = false;
    for (const { key, name, isOwn } of screens) {
      isClosing = isOwn || (isClosing && helpers.has(name));
      if (isClosing) closeScreen(navigation.base, key);
    }
    const done = (async () => action(resolved, context))();
    underWay.set(context, done);
    return done.finally(() => underWay.delete(context));
  };
}
