/*
 * Puts one random fault at a time on a running local network, and later clears those that last.
 * The caller brings the choosing function, so equal choices from equal paths give the same fault.
 * breakSomething gathers the paths asked for so far and remembers those it has put a fault on;
 * mend goes through these and then resets what belongs to no path.
 */
import type { Localnet } from '../../localnet/start';

export type OneOf = <Item>(items: readonly Item[], nameOf?: (item: Item) => string) => Item;

const rubbish = [{}, [], null, 'rubbish', 0, { ok: true }, { ok: false, error: 'rubbish' }];

/** Breaks the local network at random, and puts it in order again. */
export function faultyWorld({ control }: Localnet) {
  // Grows over the calls and starts with one path, so there is something to choose before any
  // request.
  const asked = new Set(['/block/latest']);
  const faulty = new Set<string>();

  return {
    /** Says what is broken now. */
    async breakSomething(oneOf: OneOf): Promise<string> {
      // Whatever the app asks for can fail, also what nobody has thought of.
      for (const path of Object.keys(await control.requests())) asked.add(path.split('/').slice(0, 3).join('/'));
      // Sorted, so that the choice doesn't depend on the order of the requests. "/a/b/c" has been
      // cut to "/a/b".
      const path = oneOf([...asked].sort());
      const times = oneOf([1, 3, 20]);
      // By their JSON, as String makes "[object Object]" of three of them.
      const body = oneOf(rubbish, (one) => JSON.stringify(one));
      const answers = {
        'answers 500': () => control.fault({ path, times, status: 500 }),
        'answers 404': () => control.fault({ path, times, status: 404, body: { error: 'Not found' } }),
        [`answers ${JSON.stringify(body)}`]: () => control.fault({ path, times, status: 200, body }),
        'answers late': () => control.fault({ path, times, delay: 2000 }),
        "doesn't answer": () => control.hold({ path, times }),
        'loses its answer': () => control.lose({ path, times }),
      };
      const others = {
        'no more blocks': () => control.pace({ ms: 0 }),
        'the block stream is silent': () => control.stream({ state: 'silent' }),
        'the block stream is closed': () => control.stream({ state: 'closed' }),
        'the card pages are down': () => control.cardSite({ down: true }),
        'all sockets are cut': async () => {
          await control.solanaDisconnect();
          await control.cardDisconnect();
          await control.dropStreams();
        },
      };
      const [name, begin] = oneOf(Object.entries<() => Promise<unknown>>({ ...answers, ...others }), ([name]) => name);
      await begin();
      // These have no path to remember: mend resets pace, stream and card pages every time.
      if (name in others) return name;
      faulty.add(path);
      return `${path} ${name}`;
    },

    async mend(): Promise<void> {
      for (const path of faulty) await control.fault({ path, times: 0 });
      // Only after the loop: if a call fails midway, the next mend still knows all paths.
      faulty.clear();
      await control.pace();
      await control.stream({ state: 'open' });
      await control.cardSite({});
    },
  };
}
