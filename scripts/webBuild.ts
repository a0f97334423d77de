import { serve } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";

// Serves the exported browser build; every address that is no file opens the app.
const app = new Hono();
app.use(serveStatic({ root: "dist/web" }));
app.use(serveStatic({ root: "dist/web", rewriteRequestPath: () => "/index.html" }));
serve({ fetch: app.fetch, port: Number(process.env.PORT ?? 8090) });
