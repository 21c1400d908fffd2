/** Every outside party of the local network. */
export const services = [] as const;
