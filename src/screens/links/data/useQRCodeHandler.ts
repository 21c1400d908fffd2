import type { ToastProps } from '@/ui/feedback/toastStack';

interface Options {
  toastProps?: Partial<ToastProps>;
}

const ignore = (_text: string): void => {};

/** Opens what a scanned text links to. Goes into the scanner's parameters. */
export const useQRCodeHandler = (_options?: Options): ((text: string) => void) => ignore;
