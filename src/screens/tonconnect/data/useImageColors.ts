import { useEffect, useState } from 'react';
import { isWebUrl, parseUrl } from '@/core/links/urls';
import { getImageColors, type ImageColors } from '@/platform/imageColors';

const known = new Map<string, ImageColors>();

/** The colours of a picture on the web. Null until they are known, and for one that can't be read. */
export function useImageColors(url: string | undefined, fallback = '#FFFFFF'): ImageColors | null {
  const [answer, setAnswer] = useState<{ url: string; colors: ImageColors }>();
  useEffect(() => {
    // The phones' library would read a file of the device too.
    const parsed = parseUrl(url ?? '');
    if (!url || !parsed || !isWebUrl(parsed)) return;
    let isWanted = true;
    Promise.resolve(known.get(url) ?? getImageColors(parsed.href, fallback)).then(
      (colors) => {
        known.set(url, colors);
        if (isWanted) setAnswer({ url, colors });
      },
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [url, fallback]);
  return answer && answer.url === url ? answer.colors : null;
}
