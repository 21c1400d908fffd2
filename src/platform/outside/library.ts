import { NativeModules } from 'react-native';
import { getAdmission, type OutsideAdmission } from './admission';

/**
 * The library of an outside service. It is loaded at its first use, and only in a build that admits such services and
 * has its native side: Metro ends the app when a module fails to load, whoever tries to catch that.
 */
export function library<Library>(
  name: string,
  isBuiltIn: () => boolean,
  load: (admission: OutsideAdmission) => Library | Promise<Library>,
) {
  let loading: Promise<Library> | undefined;

  /** Undefined where the service is off. Raises what the library raises; a start that failed is tried again. */
  async function ask<Answer>(work: (library: Library) => Answer | Promise<Answer>): Promise<Answer | undefined> {
    const admission = getAdmission();
    if (!admission || !isBuiltIn()) return undefined;
    loading ??= (async () => load(admission))().catch((error) => {
      loading = undefined;
      throw error;
    });
    return work(await loading);
  }

  /** For calls that nobody waits for. They arrive in their order. */
  function tell(work: (library: Library) => unknown): void {
    ask(work).catch((error) => getAdmission()?.onFault(error, `outside:${name}`));
  }

  /** Returns the end of the subscription, which may come before its start. */
  function listen(subscribe: (library: Library) => { remove(): void }): () => void {
    let subscription: { remove(): void } | undefined;
    let isEnded = false;
    tell((library) => {
      if (!isEnded) subscription = subscribe(library);
    });
    return () => {
      isEnded = true;
      subscription?.remove();
    };
  }

  return { ask, tell, listen };
}

export const hasNativeModule = (name: string) => (): boolean => Boolean(NativeModules[name]);
