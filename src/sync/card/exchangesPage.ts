/** The card service's page on how to deposit from an exchange. It shows any address of its query as the user's. */
export const EXCHANGES_PAGE = 'deposit-direct-exchanges';

/** In any spelling that a server may take for it. */
export const namesExchanges = ({ pathname }: URL): boolean =>
  pathname
    .replace(/%([\da-f]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)))
    .toLowerCase()
    .includes(EXCHANGES_PAGE);
