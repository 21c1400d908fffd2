/*
 * Lists the names that an address owns as NFTs, one page at a time, and lets a control register
 * new ones. Both work on the network that the address names, and the names themselves are kept on
 * that chain, so a registered name shows up in the owner's list without any state here.
 */
import { z } from 'zod';
import { addressText, readAddress, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { nameCollection, namesOf, registerName } from '../ton/names';

const registration = z.object({ name: z.string().regex(/^[a-z\d-]{1,122}(\.ton)?$/), address: z.string() });

/**
 * Takes one to six digits. Signs, fractions and empty text are refused, which `Number` alone would
 * let through.
 */
function wholeNumber(text: string): number {
  if (!/^\d{1,6}$/.test(text)) throw new Refusal(400, `"${text}" is no whole number`);
  return Number(text);
}

/** The NFTs of an address. The only ones on this network are the names. */
export const nfts = service({
  name: 'nfts',
  host: 'service',
  state: () => null,
  routes: {
    'GET /nfts/:address': ({ world, parameters, query }) => {
      const owner = readAddress(parameters.address);
      const { network } = owner;
      // `||` gives the default for an empty parameter as well as for a missing one.
      const start = wholeNumber(query.get('after') || '0');
      const end = start + wholeNumber(query.get('first') || '10');
      const all = namesOf(world.ton[network], owner.address);
      const collection = { id: addressText({ address: nameCollection, network }), name: 'Names', description: '' };
      const items = all.slice(start, end).map(({ item, name }) => ({
        id: item.toRawString(),
        address: addressText({ address: item, network }),
        ownerAddress: addressText(owner),
        attributes: [],
        name,
        collection,
        content: {},
        kind: 'DnsItem',
        sale: null,
      }));
      // The cursor is the next `after`. With 25 names, `after` 10 and `first` 10 give "20"; the
      // page after that ends at 30 and gives null.
      return { data: { items, cursor: end < all.length ? `${end}` : null } };
    },
  },
  controls: {
    /** Gives an address a name, 'anna' or 'anna.ton'. */
    name: (call: Call<null, z.input<typeof registration>>) => {
      const body = readBody(registration, call);
      const { address, network } = readAddress(body.address);
      // The ending is cut off first, so "anna" and "anna.ton" register the same name.
      const item = registerName(call.world.ton[network], body.name.replace(/\.ton$/, ''), address);
      // This is the address of the name's own NFT item, not of its owner.
      return { address: addressText({ address: item, network }) };
    },
  },
});
