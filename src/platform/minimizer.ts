import { BackHandler } from 'react-native';
import { isAndroid } from './os';

export const Minimizer = {
  /** Sends the app to the background, so that the user sees the app that opened it. iOS has no public way to. */
  goBack(): void {
    // Despite its name this ends nothing: the activity takes it as a back key on its last screen, and moves its task back.
    if (isAndroid) BackHandler.exitApp();
  },
};
