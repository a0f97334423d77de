import { focusManager, QueryClient } from "@tanstack/react-query";
import { onFocusChange } from "@/device/appState";
import { statusOf } from "./errors";
import { freshFor } from "./freshFor";

/** A refusal stays one; everything else is tried four times in all. */
function shouldRetry(failures: number, error: unknown): boolean {
  const status = statusOf(error) ?? 0;
  return !(status >= 400 && status < 500) && failures < 3;
}

export function createQueryClient(): QueryClient {
  // On a phone the library hears nothing of the app coming to the front.
  focusManager.setEventListener((setFocused) => onFocusChange(setFocused));
  const client = new QueryClient({
    defaultOptions: {
      // Only a call tells whether there is a network, so the library must not pause by its own guess.
      queries: { staleTime: freshFor(30_000), gcTime: 86_400_000, retry: shouldRetry, networkMode: "always" },
      mutations: { networkMode: "always" },
    },
  });
  // Each request and date has all engineers assessed anew. Set here, it also holds for what the offline copy gives back.
  client.setQueryDefaults(["requests", "assign-suggestions"], { gcTime: 5 * 60_000 });
  return client;
}
