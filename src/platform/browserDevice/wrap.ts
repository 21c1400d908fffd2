/** A secret as the browser keeps it. */
export interface Wrapped {
  /** No script can read its bytes, this app's neither. Without it the value is lost. */
  key: CryptoKey;
  nonce: Uint8Array<ArrayBuffer>;
  sealed: ArrayBuffer;
}

export async function wrap(secret: Uint8Array): Promise<Wrapped> {
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  const nonce = crypto.getRandomValues(new Uint8Array(12));
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: nonce }, key, Uint8Array.from(secret));
  return { key, nonce, sealed };
}

export const unwrap = async ({ key, nonce, sealed }: Wrapped): Promise<Uint8Array> =>
  new Uint8Array(await crypto.subtle.decrypt({ name: 'AES-GCM', iv: nonce }, key, sealed));
