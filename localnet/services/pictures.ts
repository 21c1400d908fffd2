/*
 * Draws a picture for a jetton from its symbol and decides which picture address a jetton is shown
 * with. The symbol picks the colours for both the drawing and its blurred placeholder, so the two
 * match.
 */
import { escapeHtml } from '../pages/htmlPage';
import { addressText, type Located, readAddress } from '../requests';
import { Refusal, Reply, service } from '../service';
import type { JettonContent } from '../ton/jettonContent';
import { readMaster } from '../ton/jettons';

/** Light and dark end of a gradient. */
const colours = [
  ['#5ac8fa', '#2a6df4'],
  ['#ffb36b', '#f0562c'],
  ['#7ee0a8', '#15976b'],
  ['#c9a2ff', '#7440e0'],
  ['#ff9db5', '#dc3468'],
  ['#ffd95e', '#d98a04'],
  ['#8fd3d0', '#1f7f8c'],
  ['#7fe3f5', '#0b84b5'],
] as const;

/**
 * The remainder is taken at each step, so the index stays below 8. For "A", 7 * 31 + 65 is 282,
 * which leaves 2, the third pair; an empty symbol keeps 7, the last.
 */
const coloursOf = ({ symbol = '' }: JettonContent) => {
  const index = [...symbol].reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % colours.length, 7);
  return colours[index]!;
};

function draw(content: JettonContent): string {
  const [light, dark] = coloursOf(content);
  // Spreading splits by code points, so an emoji made of a surrogate pair isn't cut in half.
  const letters = [...(content.symbol ?? '?')].slice(0, 4).join('');
  // Font sizes by number of letters, from 0 to 4. The list must grow with the cut above.
  const size = [120, 120, 100, 80, 62][[...letters].length];
  // The symbol comes from the jetton's content, so it is escaped, after the cut, lest an entity be
  // split or counted as letters.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 256 256">
<linearGradient id="g" x2="0" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
<rect width="256" height="256" fill="url(#g)"/>
<text x="128" y="128" dy=".35em" text-anchor="middle" fill="#fff" font-family="system-ui, sans-serif" font-weight="700" font-size="${size}">${escapeHtml(letters)}</text>
</svg>`;
}

export const tokenPicture = (content: JettonContent) =>
  new Reply(200, draw(content), { 'Content-Type': 'image/svg+xml' });

/** Where a jetton's picture is. Empty when it says that it has none. */
export function pictureOf({ image }: JettonContent, master: Located, origin: string): string {
  if (image === undefined) return `${origin}/pictures/${addressText(master)}`;
  // Empty text stays empty, a relative address is resolved against `origin`, and one that can't be
  // parsed is passed on as it is.
  return image && (URL.parse(image, origin)?.href ?? image);
}

/**
 * The base 83 alphabet of BlurHash. A character's position is its value, so the order matters.
 */
const digits = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~';

/** A BlurHash of one colour, the drawing's. */
export function placeholderOf(content: JettonContent): string {
  const colour = Number.parseInt(coloursOf(content)[1].slice(1), 16);
  // Four digits hold any 24-bit colour. #2a6df4 is 2780660, with the digits 4, 71, 52 and 77,
  // written "4;q^".
  const text = [3, 2, 1, 0].map((place) => digits[Math.floor(colour / 83 ** place) % 83]).join('');
  // The first 0 stands for a single colour component, the second for no further ones.
  return `00${text}`;
}

/** Drawings for the jettons that bring no picture of their own. */
export const pictures = service({
  name: 'pictures',
  host: 'service',
  state: () => null,
  routes: {
    'GET /pictures/:master': ({ world, parameters }) => {
      const { address, network } = readAddress(parameters.master);
      const master = readMaster(world.ton[network], address);
      if (!master) throw new Refusal(404, 'There is no such jetton');
      return tokenPicture(master.content);
    },
  },
});
