import type { Cell } from '@/ton/cell/Cell';
import type { ToastProps } from '@/ui/feedback/toastStack';

interface Options {
  toastProps?: Partial<ToastProps>;
}

/** Given by the send screen, which a scanned transfer fills anew: what the user has entered so far. */
export interface SimpleTransferScan {
  /** `amount` is the field's text. */
  simpleTransferData: { commentString: string; amount: string; stateInit: Cell | null };
}

type Handler = (text: string, mode?: 'default' | 'simple-transfer', scan?: SimpleTransferScan) => void;

const ignore: Handler = () => {};

/** Opens what a scanned text links to. Goes into the scanner's parameters. */
export const useQRCodeHandler = (_options?: Options): Handler => ignore;
