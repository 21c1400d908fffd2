import { Platform } from 'react-native';
import { checkMultiple, PERMISSIONS, requestMultiple } from 'react-native-permissions';

export type AndroidPermission = keyof typeof PERMISSIONS.ANDROID;

/** The API level. 0 on another system. */
export const androidLevel = (): number => (Platform.OS === 'android' ? Platform.Version : 0);

/** Asks for all of them at once, unless all are granted already. Gives whether they are then. */
export async function obtainPermissions(names: readonly AndroidPermission[]): Promise<boolean> {
  const permissions = names.map((name) => PERMISSIONS.ANDROID[name]);
  const areGranted = (results: Record<string, string>) => permissions.every((each) => results[each] === 'granted');
  return areGranted(await checkMultiple(permissions)) || areGranted(await requestMultiple(permissions));
}
