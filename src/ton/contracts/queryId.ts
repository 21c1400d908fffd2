/** A whole number below 2^53 − 1 that tells one request from another. It is no secret. */
export const getRandomQueryId = (): number => Math.floor(Math.random() * Number.MAX_SAFE_INTEGER);
