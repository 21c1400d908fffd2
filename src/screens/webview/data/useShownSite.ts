import { useState } from 'react';
import { domainOf, withoutWww } from '@/core/links/domains';

interface Site {
  domain: string;
  title?: string;
}

/**
 * What stands above a page: its app, for as long as it shows that. Links and redirects lead to other sites, which mustn't
 * stand under the first one's name. `follow` hears each address.
 */
export function useShownSite(url: string, app: Site): { site: Site; follow(address: string): void } {
  const [host, setHost] = useState('');
  const isElsewhere = host !== '' && withoutWww(host) !== withoutWww(domainOf(url));
  return {
    site: isElsewhere ? { domain: host } : app,
    // What a page makes up by itself has none.
    follow: (address) => setHost((last) => domainOf(address) || last),
  };
}
