import { parseBag, serializeBag } from './bag';
import { type Cell, makeCell } from './Cell';

/** Reads all roots of a bag of cells. */
export const readBoc = (bytes: Uint8Array): Cell[] => parseBag(bytes, makeCell);

/** Writes several roots into one bag without index. */
export const writeBoc = (roots: readonly Cell[], { crc32c = true } = {}): Uint8Array => serializeBag(roots, crc32c);
