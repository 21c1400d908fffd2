export interface NuvelaAIChatParams {
  userId?: string;
  /** Sent once, when the chat is connected. */
  initMessage?: { type: 'message'; message: string } | { type: 'tx'; tx: unknown };
}
