/** A picture that ships with the app, as the bundler gives it, or a remote one. */
export type Picture = number | string | { uri: string };
