/*
 * Keeps string values by key in a map and converts them to and from numbers, bytes and addresses.
 * The typed getters and setters all go through getString and setString, and save writes the text
 * that the constructor reads.
 */
import { Address } from '../address';
import { fromHex, toHex } from '../bytes';

/** Named values in one line of text: "key=value,key=value". */
export class ConfigStore {
  private readonly values = new Map<string, string>();

  constructor(source?: string | null) {
    // Null, undefined and empty text give an empty store. Splitting empty text would produce one
    // entry without a value, which is refused below.
    for (const entry of source ? source.split(',') : []) {
      const [key, value, ...rest] = entry.split('=');
      // "a=b=c" leaves one part in rest and is refused, as is a repeated key.
      if (key === undefined || value === undefined || rest.length > 0 || this.values.has(key)) {
        throw new Error('Mailformed input');
      }
      this.values.set(key, value);
    }
  }

  getString(key: string): string {
    const value = this.values.get(key);
    if (!value) throw new Error(`Unable to find key ${key}`);
    return value;
  }

  getInt(key: string): number {
    return Number.parseInt(this.getString(key), 10);
  }

  getBuffer(key: string): Uint8Array {
    return fromHex(this.getString(key));
  }

  getAddress(key: string): Address {
    return Address.parseFriendly(this.getString(key)).address;
  }

  setString(key: string, value: string): void {
    // The format has no escaping, so neither part may contain a separator. Unlike the constructor,
    // this replaces an existing value.
    if (/[=,]/.test(key + value)) throw new Error('Mailformed input');
    this.values.set(key, value);
  }

  setInt(key: string, value: number): void {
    this.setString(key, value.toString(10));
  }

  setBuffer(key: string, value: Uint8Array): void {
    this.setString(key, toHex(value));
  }

  setAddress(key: string, value: Address): void {
    this.setString(key, value.toString());
  }

  save(): string {
    // A map keeps insertion order, and a replaced key keeps its place.
    return Array.from(this.values, ([key, value]) => `${key}=${value}`).join(',');
  }
}
