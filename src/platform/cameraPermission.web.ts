/** A browser asks when the camera is opened. */
export async function requestCameraPermission(): Promise<void> {}
