import svgpath from 'svgpath';

/** Points, each with the handle that leads into it and the one that leads out, and whether the line is closed. */
interface Outline {
  c: boolean;
  v: number[][];
  i: number[][];
  o: number[][];
}

const point = (x: number, y: number) => [x, y].map((value) => Math.round(value * 10) / 10 + 0);

/** One outline for each stretch of an SVG path. Paths with the same commands have equally many points, so they morph. */
export function outlines(d: string): Outline[] {
  const all: Outline[] = [];
  const path = svgpath(d).abs().unarc().unshort();
  if (path.err) throw new Error(`${path.err}: ${d}`);

  path.iterate((segment, _index, x, y) => {
    if (segment[0] === 'M') all.push({ c: false, v: [], i: [], o: [] });
    const outline = all.at(-1)!;
    const add = (toX: number, toY: number, inX = toX, inY = toY) => {
      outline.v.push(point(toX, toY));
      outline.i.push(point(inX - toX, inY - toY));
      outline.o.push([0, 0]);
    };
    const curve = (outX: number, outY: number, inX: number, inY: number, toX: number, toY: number) => {
      outline.o[outline.o.length - 1] = point(outX - x, outY - y);
      add(toX, toY, inX, inY);
    };

    if (segment[0] === 'M' || segment[0] === 'L') add(segment[1], segment[2]);
    else if (segment[0] === 'H') add(segment[1], y);
    else if (segment[0] === 'V') add(x, segment[1]);
    else if (segment[0] === 'C') curve(segment[1], segment[2], segment[3], segment[4], segment[5], segment[6]);
    else if (segment[0] === 'Q') {
      const [, pullX, pullY, toX, toY] = segment;
      curve((x + 2 * pullX) / 3, (y + 2 * pullY) / 3, (toX + 2 * pullX) / 3, (toY + 2 * pullY) / 3, toX, toY);
    } else outline.c = true;
  });
  return all;
}
