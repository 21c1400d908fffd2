import { launchImageLibraryAsync, requestMediaLibraryPermissionsAsync } from 'expo-image-picker';
import { androidLevel } from './androidPermissions';

/** From Android 13 on the system's picker needs no permission. Nor does a browser's, where the library says yes. */
export async function mayOpenGallery(): Promise<boolean> {
  return androidLevel() >= 33 || (await requestMediaLibraryPermissionsAsync()).granted;
}

/** The address of the one picture that the user picks. Undefined when the user cancels. */
export async function pickPicture(): Promise<string | undefined> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: 'images', allowsMultipleSelection: false });
  return assets?.[0]?.uri;
}
