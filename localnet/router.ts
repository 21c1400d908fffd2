/*
 * Finds the handler for a request by comparing its method and decoded path, segment by segment,
 * with routes kept in order of specificity. Adding a route sorts the list, so a lookup can take
 * the first match.
 */
import { Refusal } from './service';

interface Entry<T> {
  segments: string[];
  value: T;
}

/** Fixed words win over parameters, whatever order the routes were written in. */
const rank = (segment: string): number => (segment.endsWith('*') ? 2 : segment.startsWith(':') ? 1 : 0);

function bySpecificity(a: Entry<unknown>, b: Entry<unknown>): number {
  for (let i = 0; i < Math.min(a.segments.length, b.segments.length); i++) {
    const difference = rank(a.segments[i]!) - rank(b.segments[i]!);
    if (difference) return difference;
  }
  // With equal beginnings the shorter goes first: "/a" must come before "/a/:rest*", which matches
  // "/a" as well.
  return a.segments.length - b.segments.length;
}

function match(pattern: string[], path: string[]): Record<string, string> | null {
  const parameters: Record<string, string> = {};
  for (const [i, segment] of pattern.entries()) {
    if (segment.endsWith('*')) {
      // Takes all that is left, slashes included: ":rest*" on "/a/b/c" after "a" gives `rest`
      // "b/c", or an empty text if nothing is left.
      parameters[segment.slice(1, -1)] = path.slice(i).join('/');
      return parameters;
    }
    const part = path[i];
    if (part === undefined) return null;
    if (segment.startsWith(':')) parameters[segment.slice(1)] = part;
    else if (segment !== part) return null;
  }
  return pattern.length === path.length ? parameters : null;
}

/** Routes such as 'GET /block/:seqno/:address'. */
export class Router<T> {
  private readonly entries: Entry<T>[] = [];

  add(route: string, value: T): void {
    // Without the space the method becomes the first segment: "GET /block/:seqno" gives "GET",
    // "block", ":seqno".
    this.entries.push({ segments: route.replace(' ', '').split('/'), value });
    this.entries.sort(bySpecificity);
  }

  find(method: string, path: string): { value: T; parameters: Record<string, string> } | null {
    const segments = [method, ...path.split('/').slice(1).map(decode)];
    for (const { segments: pattern, value } of this.entries) {
      const parameters = match(pattern, segments);
      if (parameters) return { value, parameters };
    }
    return null;
  }
}

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    throw new Refusal(400, 'The path is not readable');
  }
}
