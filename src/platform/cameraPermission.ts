import { PERMISSIONS, request } from 'react-native-permissions';
import { isIos } from './os';

/** Asks the user once; whoever uses the camera deals with a refusal. */
export async function requestCameraPermission(): Promise<void> {
  await request(isIos ? PERMISSIONS.IOS.CAMERA : PERMISSIONS.ANDROID.CAMERA);
}
