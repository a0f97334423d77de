/** In the browser no error ends the app. */
export function onUncaughtError(listener: (error: unknown, isFatal: boolean) => Promise<void>): void {
  window.addEventListener("error", ({ error }) => void listener(error, false));
}
