type Handler = (error: unknown, isFatal?: boolean) => void;

interface Hook {
  getGlobalHandler(): Handler | undefined;
  setGlobalHandler(handler: Handler): void;
}

/** Hears of every error that no code catches. The phone ends the app after a fatal one, once the listener is done. */
export function onUncaughtError(listener: (error: unknown, isFatal: boolean) => Promise<void>): void {
  const hook = (globalThis as { ErrorUtils?: Hook }).ErrorUtils;
  if (!hook) return;
  const previous = hook.getGlobalHandler();
  hook.setGlobalHandler((error, isFatal = false) => {
    const heard = listener(error, isFatal);
    const goOn = () => previous?.(error, isFatal);
    if (isFatal) heard.then(goOn, goOn);
    else goOn();
  });
}
