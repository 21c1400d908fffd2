import { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { int, ref } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';

const readConfig = (config: string) => new Dictionary(int(32), ref, Cell.fromBase64(config));

/** All parameters of a configuration (base64) by number. A slice serves one reading. */
export function loadConfigParamsAsSlice(config: string): Map<number, Slice> {
  return new Map(Array.from(readConfig(config), ([id, cell]) => [id, cell.beginParse()]));
}

export function loadConfigParamById(config: string, id: number): Cell | undefined {
  return readConfig(config).get(id);
}
