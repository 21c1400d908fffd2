import { base58 } from '@scure/base';
import { utf8 } from '@/ton/bytes';

/** Its instructions do nothing but say something. */
export const MEMO_PROGRAM = 'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr';

/** What such an instruction says. Empty if its data can't be read. */
export function readMemo(data: string): string {
  try {
    return utf8.decode(base58.decode(data));
  } catch {
    return '';
  }
}
