/** No copy of the web app is kept on the device. */
export const useOfflineApp = () => ({ version: null, stableOfflineV: null });
