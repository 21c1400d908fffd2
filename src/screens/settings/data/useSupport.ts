/** Ways into the support chat. Each ends when the chat has been asked to open. */
export interface SupportActions {
  onSupport: () => Promise<void>;
  onSupportNew: () => Promise<void>;
  onSupportWithMessage: (options: { message?: string }) => Promise<void>;
  onHelpCenter: () => Promise<void>;
  onAboutSeed: () => Promise<void>;
  /** Unread conversations. */
  notifications: number;
}

/** Null while there is no support chat. */
export const useSupport = (): SupportActions | null => null;
