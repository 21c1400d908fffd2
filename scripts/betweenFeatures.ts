import { importsOf } from './imports';

const screens = 'src/screens/';

/** One file of a feature names one of another; both as paths from the project's root, the second without its ending. */
interface FeatureImport {
  from: string;
  to: string;
}

const featureOf = (path: string) => path.slice(screens.length).split('/')[0]!;

/** `files` has the text of each by its path. */
export function importsBetweenFeatures(files: ReadonlyMap<string, string>): FeatureImport[] {
  return [...files].flatMap(([from, text]) =>
    importsOf(from, text)
      .filter((to) => to.startsWith(screens) && featureOf(to) !== featureOf(from))
      .map((to) => ({ from, to })),
  );
}

interface Circle {
  /** All from one feature to one other. Without them the circle is open. */
  closedBy: FeatureImport[];
  /** The features on the way back, with both ends. */
  wayBack: string[];
}

/** Of the features in a circle, those with the fewest imports are taken to close it. */
export function circlesAmong(imports: readonly FeatureImport[]): Circle[] {
  const steps = Map.groupBy(imports, ({ from, to }) => `${featureOf(from)} ${featureOf(to)}`);
  const next = new Map<string, Set<string>>();
  const thickFirst = [...steps.values()].sort((one, other) => other.length - one.length);
  const circles: Circle[] = [];
  for (const step of thickFirst) {
    const [from, to] = [featureOf(step[0]!.from), featureOf(step[0]!.to)];
    const wayBack = shortestWay(to, from, next);
    if (wayBack) circles.push({ closedBy: step, wayBack });
    else next.set(from, (next.get(from) ?? new Set()).add(to));
  }
  return circles;
}

function shortestWay(from: string, to: string, next: ReadonlyMap<string, ReadonlySet<string>>): string[] | undefined {
  const ways = new Map([[from, [from]]]);
  // A map goes on with what is added while it is read.
  for (const [feature, way] of ways) {
    if (feature === to) return way;
    for (const other of next.get(feature) ?? []) if (!ways.has(other)) ways.set(other, [...way, other]);
  }
  return undefined;
}
