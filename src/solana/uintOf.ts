/** The number in these bytes, with the lowest first, as all programs write it. */
export const uintOf = (bytes: Uint8Array): bigint => bytes.reduceRight((sum, byte) => (sum << 8n) | BigInt(byte), 0n);
