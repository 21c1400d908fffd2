/** What a web app says of itself. */
export interface AppManifest {
  name: string;
  iconUrl: string;
}

/** Null until it is known. */
export const useAppManifest = (_url: string): AppManifest | null => null;
