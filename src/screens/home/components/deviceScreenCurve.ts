/*
 * Looks up a display's corner radius by iPhone model identifier, from a table grouped by radius
 * and flattened once at load.
 */
import { isIos } from '@/platform/os';

export const iOSDeviceCurves = {
  X_XS_XSMax_PRO11_PROMAX11: 39,
  XR_11: 41.5,
  MINI12_MINI13: 44,
  PRO12_12_PRO13_14: 47.33,
  PROMAX12_PROMAX13_14PLUS: 53.33,
  PRO14_PROMAX14: 55,
} as const;

/**
 * Models are separated by spaces, while the comma belongs to the identifier: "11,8" becomes the
 * key "iPhone11,8" with the value 41.5.
 */
const curveOf = new Map<string, number>(
  (
    [
      ['X_XS_XSMax_PRO11_PROMAX11', '10,3 11,2 11,4 11,6 12,3 12,5'],
      ['XR_11', '11,8 12,1'],
      ['MINI12_MINI13', '13,1 14,4'],
      ['PRO12_12_PRO13_14', '13,2 13,3 14,2 14,7'],
      ['PROMAX12_PROMAX13_14PLUS', '13,4 14,3 14,8'],
      ['PRO14_PROMAX14', '15,2 15,3'],
    ] as const
  ).flatMap(([group, models]) => models.split(' ').map((model) => [`iPhone${model}`, iOSDeviceCurves[group]] as const)),
);

/** Corner radius of the display of an iPhone model; 0 where it isn't known. */
export const getDeviceScreenCurve = (deviceId: string | null): number =>
  (isIos && deviceId && curveOf.get(deviceId)) || 0;
