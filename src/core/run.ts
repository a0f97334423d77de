import type { QueryClient } from "@tanstack/react-query";
import { readOfflineCopyAhead } from "./offlineCopy";
import { createQueryClient } from "./queryClient";
import { SessionService } from "./sessionService";

/** What all screens live on. After a crash they are made anew, and this with them. */
interface Run {
  queries: QueryClient;
  session: SessionService;
}

function begin(): Run {
  readOfflineCopyAhead();
  const queries = createQueryClient();
  const session = new SessionService(queries);
  session.start();
  return { queries, session };
}

let run: Run | null = null;

/** Begun before the first draw: while that screen still loads, the last sign-in and its lists are read. */
export function currentRun(): Run {
  run ??= begin();
  return run;
}

/** The next screens get another one. */
export function endRun(): void {
  run = null;
}
