import { Linking } from 'react-native';
import { warn } from '../log';
import { productSchemes } from './linkForms';
import { schemeOf } from './urls';

/** These run code, read the device, start any part of another app, or come back to this one as if from outside. */
const refusedSchemes = new Set(['javascript', 'data', 'blob', 'file', 'content', 'intent', ...productSchemes]);

/** Hands a URL to the system, which opens it in the browser or another app. False when it is refused or nothing opens it. */
export async function openOutside(text: string): Promise<boolean> {
  try {
    // The parser drops blanks and lowers the scheme. What it made of the text is both tested and opened.
    const url = new URL(text);
    if (refusedSchemes.has(schemeOf(url))) throw new Error('Refused scheme');
    await Linking.openURL(url.href);
    return true;
  } catch {
    warn('Failed to open url');
    return false;
  }
}
