import { createServer } from "node:http";
import { getRequestListener, type HttpBindings } from "@hono/node-server";
import { createDemo } from "./demo";

/** Names the world that a call belongs to: roads that are walked side by side each live in one of their own. */
const WORLD = "X-Demo-World";
const worlds = new Map<string, ReturnType<typeof createDemo>>();

async function answer(request: Request): Promise<Response> {
  const name = request.headers.get(WORLD) ?? "";
  if (new URL(request.url).pathname === "/demo/reset") worlds.delete(name);
  const demo = worlds.get(name) ?? createDemo();
  worlds.set(name, demo);
  return demo.fetch(request);
}

const listener = getRequestListener((request, env) =>
  answer(request).catch(() => {
    (env as HttpBindings).incoming.socket.destroy();
    return new Response();
  }),
);

const server = createServer(listener);
// A browser quietly repeats a call whose kept-open connection broke: no order of a lost answer would reach the app.
server.maxRequestsPerSocket = 1;
server.listen(Number(process.env.PORT ?? 3001));
