import type { SystemNavigationBar } from './navigationBar';

/** A browser has no navigation bar, but paints its own bars in the page's theme colour. */
export const navigationBar: SystemNavigationBar | null = {
  changeNavigationBarColor(color) {
    let meta = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]');
    if (!meta) {
      meta = document.createElement('meta');
      meta.name = 'theme-color';
      document.head.append(meta);
    }
    meta.content = color;
  },
};
