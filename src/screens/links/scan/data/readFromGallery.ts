import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { readCodeInPicture } from '@/platform/CodeCamera';
import { mayOpenGallery, pickPicture } from '@/platform/gallery';
import { openGalleryPermissionAlert } from '@/ui/feedback/permissions';
import { showAlert } from '@/ui/feedback/showAlert';

/** The code in a picture that the user picks, if there is one. A refusal and a failure are told here. */
export async function readFromGallery(): Promise<string | undefined> {
  try {
    if (!(await mayOpenGallery())) return void openGalleryPermissionAlert();
    const uri = await pickPicture();
    return uri && (await readCodeInPicture(uri));
  } catch (error) {
    captureError(error, 'scanner:gallery');
    return void showAlert(t('qr.title'), t('qr.failedToReadFromImage'));
  }
}
