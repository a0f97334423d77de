/** In the browser no error ends the app. */
export function onUncaughtError(listener: (error: unknown, isFatal: boolean) => Promise<void>): void {
  window.addEventListener("error", ({ error }) => {
    // The browser's own remarks, on layout for instance, come without one.
    if (error) void listener(error, false);
  });
}
