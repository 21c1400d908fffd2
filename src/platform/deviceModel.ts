import { modelId } from 'expo-device';

/** The maker's name for the device model, such as "iPhone14,2". */
export const deviceModel: string | null = modelId;
