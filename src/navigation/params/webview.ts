import type { ReactElement } from 'react';
import type { Cell } from '@/ton/cell/Cell';

export interface DAppWebViewParams {
  url: string;
  title?: string;
  useMainButton?: boolean;
  useStatusBar?: boolean;
  useQueryAPI?: boolean;
  useToaster?: boolean;
  /** The screen draws a header of its own. */
  header?: {
    title:
      | { type: 'component'; component: ReactElement }
      | { type: 'params'; params: { domain: string; title?: string } };
    onBack?: () => void;
    onClose?: () => void;
  };
  refId?: string;
  engine?: 'ton-connect' | 'quillon-x';
  defaultQueryParamsState?: { backPolicy?: 'close' | 'back'; showKAV?: boolean; lockScroll?: boolean };
  controls?: { back?: boolean; forward?: boolean; refresh?: boolean; share?: boolean };
  safeMode?: boolean;
  /** Back steps in the page's history. */
  lockNativeBack?: boolean;
  webViewProps?: Record<string, unknown>;
  fullScreen?: boolean;
}

export interface SignParams {
  textCell: Cell;
  payloadCell: Cell;
  text?: string | null;
  callback: (ok: boolean, result: Cell | null) => void;
  name?: string;
}
