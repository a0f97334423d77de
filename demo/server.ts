import { createServer } from "node:http";
import { getRequestListener, type HttpBindings } from "@hono/node-server";
import { createDemo } from "./demo";

const { fetch } = createDemo();

const listener = getRequestListener((request, env) =>
  fetch(request).catch(() => {
    (env as HttpBindings).incoming.socket.destroy();
    return new Response();
  }),
);

const server = createServer(listener);
// A browser quietly repeats a call whose kept-open connection broke: no order of a lost answer would reach the app.
server.maxRequestsPerSocket = 1;
server.listen(Number(process.env.PORT ?? 3001));
