import type { ReactNode } from "react";
import { vi } from "vitest";
import type { Clock } from "./faultyWorld";

// React itself, for tests of hooks: components that draw nothing, in a page that is hardly one.

const page = {
  nodeType: 1,
  tagName: "DIV",
  addEventListener: () => {},
  ownerDocument: { nodeType: 9, addEventListener: () => {} },
};

/** Puts a clock in place of the machine's, for everything that is imported afterwards. */
export function liveBy(clock: () => Clock): void {
  vi.stubGlobal("setTimeout", (happen: () => void, ms = 0) => clock().after(happen, ms));
  vi.stubGlobal("setInterval", (happen: () => void, ms: number) => {
    let cancel = () => {};
    const again = () => {
      cancel = clock().after(() => {
        again();
        happen();
      }, ms);
    };
    again();
    return () => cancel();
  });
  const clear = (cancel?: () => void) => typeof cancel === "function" && cancel();
  vi.stubGlobal("clearTimeout", clear);
  vi.stubGlobal("clearInterval", clear);
  // Spies would keep every call.
  performance.now = () => clock().now;
  Date.now = () => clock().now;
}

/** Gives the function that draws. Every change counts as a press: React draws it before the next event. */
export async function stage(): Promise<(show: ReactNode) => void> {
  vi.stubGlobal("window", { event: { type: "click" }, HTMLIFrameElement: class {} });
  const { createRoot } = await import("react-dom/client" as string);
  const onUncaughtError = (error: unknown) => {
    throw error;
  };
  const root = createRoot(page, { onUncaughtError });
  return (show) => root.render(show);
}
