import Share from 'react-native-share';
import { isIos } from '@/platform/os';

export interface ShareContent {
  title: string;
  link?: string;
  message?: string;
  /** Address of a file on the device, or its content as a data address. */
  file?: string;
}

/** Opens the system's share sheet. Gives whether the user passed the content on or dismissed the sheet. */
export async function share({ title, link, message, file }: ShareContent): Promise<boolean> {
  // iOS shows a preview of a link that stands by itself; Android passes texts on, and files.
  const urls = [isIos && link, file].filter((url) => typeof url === 'string');
  const text = [message, !isIos && link].filter(Boolean).join('\n');
  const { success } = await Share.open({
    title,
    // Android fails on an empty list.
    urls: urls.length > 0 ? urls : undefined,
    message: text || undefined,
    // Where Android's other apps may read a picture.
    useInternalStorage: true,
    failOnCancel: false,
  });
  return success;
}
