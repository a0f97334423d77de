/*
 * Builds a server in memory and returns a handle to call it, order faults and read its log. Hono
 * runs handlers in the order they are registered, so the sequence below matters: CORS, faults,
 * log, open routes, sign-in, repeated calls, then the subsystems.
 */
import { Hono } from "hono";
import { cors } from "hono/cors";
import { type Fault, faultSchema, faultyLine, LostConnection } from "./faults";
import { bodyOf, checked, type Env, notFound, refusal } from "./http";
import { once, REPEATED } from "./once";
import * as subsystems from "./subsystems";
import { openRoutes, signedIn } from "./subsystems/signIns";
import { newWorld } from "./world";

const LOCAL_ADDRESS = /^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/;

/** The platform's server with sample data, all in memory. Each call makes a fresh one. */
export function createDemo() {
  const world = newWorld();
  // The line of faults and the handle share this one array, so add to it and never replace it.
  const faults: ReturnType<typeof faultSchema.parse>[] = [];

  const demo = {
    fetch: async (request: Request): Promise<Response> => app.fetch(request),
    fault: (fault: Fault) => {
      // Parsing fills in defaults such as times 1 and makes a new object, so the countdown leaves
      // the caller's fault alone.
      faults.push(checked(faultSchema, fault));
    },
    // A waiting answer looks at this flag every 20 ms; a fault not yet used loses its hold too.
    release: () => {
      for (const fault of faults) fault.held = false;
    },
    expireTokens: () => world.signIns.accessTokens.clear(),
    log: () => world.log,
  };

  const app = new Hono<Env>();
  app.use(
    cors({
      origin: (origin) => (LOCAL_ADDRESS.test(origin) ? origin : null),
      allowMethods: ["GET", "POST", "PUT", "PATCH", "DELETE"],
    }),
  );

  app.use("/api/v1/*", faultyLine(world, faults));
  app.use("/api/v1/*", async (c, next) => {
    await next();
    // Logs only changes that succeeded and were made for the first time. One whose answer gets
    // lost is still logged, because the fault breaks the connection further out.
    if (c.req.method === "GET" || !c.res.ok || c.res.headers.has(REPEATED)) return;
    const what = `${c.req.method} ${c.req.path.replace("/api/v1", "")}`;
    world.log.push({ who: c.var.user?.email ?? "", what, at: new Date().toISOString() });
  });
  app.route("/api/v1/auth", openRoutes(world));
  // The app asks before anybody has signed in.
  app.get("/api/v1/app/version", (c) => c.json(world.appReleases));
  app.use("/api/v1/*", signedIn(world));
  app.use("/api/v1/*", async (c, next) => {
    const key = c.req.header("Idempotency-Key");
    if (!key) return next();
    // Comes after sign-in because answers are kept per user and key. A repeat never reaches
    // next(), so no handler runs twice.
    c.res = await once(world, c, key, async () => {
      await next();
      return c.res;
    });
  });
  for (const { calls } of Object.values(subsystems)) {
    const routes = new Hono<Env>();
    calls(routes, world);
    app.route("/api/v1", routes);
  }

  app.get("/streams/:id", (c) => {
    const video = world.repairMedia.get(c.req.param("id"));
    return video ? new Response(video.file) : refusal(notFound("Видео удалено"));
  });

  // What only tests and developers call.
  app.post("/demo/faults", async (c) => {
    demo.fault(await bodyOf(c, faultSchema));
    return c.body(null, 204);
  });
  app.post("/demo/release", (c) => {
    demo.release();
    return c.body(null, 204);
  });
  app.post("/demo/expire-tokens", (c) => {
    demo.expireTokens();
    return c.body(null, 204);
  });
  app.get("/demo/log", (c) => c.json(demo.log()));

  app.notFound(() => refusal(notFound("Нет такого адреса")));
  app.onError((error) => {
    // Thrown on, so that fetch rejects as it does on a broken connection; a refusal would be an
    // answer.
    if (error instanceof LostConnection) throw error;
    return refusal(error);
  });
  return demo;
}
