/** Whether a web app is connected to a wallet through the app's own page bridge. By default to the selected account. */
export const useIsConnectAppReady = (_url: string, _address?: string): boolean => false;
