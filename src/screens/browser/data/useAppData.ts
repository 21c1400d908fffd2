/** What the catalogue says of a web app. */
export interface AppData {
  title: string;
  image?: { preview256: string; blurhash: string } | null;
}

/** Null until it is known. */
export const useAppData = (_url: string): AppData | null => null;
