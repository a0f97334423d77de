import type { MiddlewareHandler } from "hono";
import { z } from "zod";
import { AppError, ERROR_CODES, type ErrorCode } from "@/model/server/errors";
import { changed } from "./subsystems/requestRules";
import type { World } from "./world";

/** What goes wrong with the next calls that fit. */
export const faultSchema = z.strictObject({
  /** Every method when left out. */
  method: z.string().toUpperCase().optional(),
  // Below /api/v1; "*" stands for one segment: "/requests/*/accept".
  path: z.string().startsWith("/"),
  times: z.int().positive().default(1),
  /** The server does what it was asked at once, and its answer takes so long. */
  delayMs: z.int().positive().optional(),
  /** The same, but its answer waits until it is released. */
  held: z.boolean().optional(),
  /** A refusal of the platform: "STALE_VERSION". */
  code: z.enum(Object.keys(ERROR_CODES) as [ErrorCode, ...ErrorCode[]]).optional(),
  message: z.string().default("Отказ по заказу"),
  /** A bare status without the platform's error body, as from a proxy in between. */
  status: z.int().min(400).max(599).optional(),
  /** Right before the call a colleague changes the request that it names; while work goes on, also its report. */
  stale: z.boolean().optional(),
  /** The connection breaks before the server has read the call. */
  lostRequest: z.boolean().optional(),
  /** The server does what it was asked, and the connection breaks before its answer arrives. */
  lostAnswer: z.boolean().optional(),
  /** From then on every call breaks for so long, whatever its path. */
  deadMs: z.int().positive().optional(),
});
export type Fault = z.input<typeof faultSchema>;

/** What `fetch` fails with when there is no answer. */
export class LostConnection extends TypeError {
  constructor() {
    super("fetch failed");
  }
}

export function faultyLine(world: World, faults: z.output<typeof faultSchema>[]): MiddlewareHandler {
  let deadUntil = 0;
  return async (c, next) => {
    if (Date.now() < deadUntil) throw new LostConnection();
    const fault = faults.find((known) => known.times > 0 && fits(known, c.req.method, c.req.path));
    if (!fault) return next();
    fault.times -= 1;
    if (fault.deadMs) deadUntil = Date.now() + fault.deadMs;
    if (fault.lostRequest) throw new LostConnection();
    if (fault.status) return c.body(null, fault.status as 500);
    if (fault.code) throw new AppError(fault.code, fault.message);
    if (fault.stale) changeMeanwhile(world, c.req.path);
    await next();
    if (fault.delayMs) await new Promise((resolve) => setTimeout(resolve, fault.delayMs));
    while (fault.held) await new Promise((resolve) => setTimeout(resolve, 20));
    if (fault.lostAnswer) throw new LostConnection();
  };
}

function fits({ method, path }: { method?: string; path: string }, calledMethod: string, called: string) {
  const wanted = `/api/v1${path}`.split("/");
  const given = called.split("/");
  return (
    (!method || method === calledMethod) &&
    wanted.length === given.length &&
    wanted.every((segment, index) => segment === "*" || segment === given[index])
  );
}

function changeMeanwhile({ requests }: World, path: string): void {
  const request = requests.find(({ id }) => path.includes(id));
  if (!request) return;
  const engineerReport = "Диспетчер записал со слов инженера: работы продолжаются.";
  changed(request, request.status === "ON_OBJECT" ? { engineerReport } : {});
}
