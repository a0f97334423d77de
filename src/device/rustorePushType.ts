interface Subscription {
  remove(): void;
}

export interface RustorePush {
  /** Whether the push service is set up in this build. */
  isConfigured(): boolean;
  /** Whether RuStore can deliver pushes on this phone. */
  isAvailable(): Promise<boolean>;
  getToken(): Promise<string>;
  deleteToken(): Promise<void>;
  /** The server's ids of the notifications that were put on the screen. */
  shownIds(): string[];
  clearShown(): void;
  addListener(event: "onMessage", callback: () => void): Subscription;
  addListener(event: "onNewToken", callback: (renewed: { token: string }) => void): Subscription;
}
