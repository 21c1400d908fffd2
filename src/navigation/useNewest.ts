import { useState } from 'react';

/**
 * The thing that a route names, as it is now. `given` came with the route, `known` is what the app knows of the thing. Once
 * that says no more, the last word stays. A screen that learns more by itself can give it to its own route.
 */
export function useNewest<Thing>(given: Thing, known: Thing | undefined): Thing {
  const [last, setLast] = useState({ given, known, newest: known ?? given });
  if (given !== last.given) {
    setLast({ given, known: known ?? last.known, newest: given });
    return given;
  }
  if (known !== undefined && known !== last.known) {
    setLast({ given, known, newest: known });
    return known;
  }
  return last.newest;
}
