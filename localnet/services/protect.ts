import { z } from 'zod';
import { appOrigin } from '../hosts';
import { readBody } from '../requests';
import { type Call, service } from '../service';

const list = z.object({ domains: z.array(z.string()) });
type List = z.infer<typeof list>;

/** The hosts to which a page may lead without leaving the wallet. */
export const protect = service({
  name: 'protect',
  host: 'service',
  state: (): List => ({ domains: [new URL(appOrigin('allowedPage')).host] }),
  routes: { 'GET /protect/allowed-domains': ({ state }) => state },
  controls: {
    /** Replaces the list. */
    allowDomains: (call: Call<List, List>) => Object.assign(call.state, readBody(list, call)),
  },
});
