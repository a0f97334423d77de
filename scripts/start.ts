/*
 * Starts the demo server and the app for the browser, then prints the accounts to sign in with.
 * Both ports are checked first, so nothing is started if one is taken. The accounts are printed
 * after the first bundle is done, and from then on the two processes keep the script alive.
 */
import { spawn } from "node:child_process";
import { createServer } from "node:net";
import { RARE_BLOCKS } from "../demo/rareBlocks";
import { LOGIN_CODE, PASSWORD, people } from "../demo/subsystems/users";

const APP_PORT = 8081;
const SERVER_PORT = 3001;
const APP = `http://localhost:${APP_PORT}`;

const isFree = (port: number) =>
  new Promise<boolean>((resolve) => {
    // Listening is the test itself; the answer waits for `close`, so the probe no longer holds the
    // port.
    const probe = createServer();
    probe.once("error", () => resolve(false));
    probe.listen(port, () => probe.close(() => resolve(true)));
  });

for (const port of [APP_PORT, SERVER_PORT]) {
  if (await isFree(port)) continue;
  console.error(
    `Port ${port} is taken: is the project running already? End what uses the port, then try again.`,
  );
  process.exit(1);
}

// The demo server and the app in the browser, side by side; both end together.
const server = spawn("node", ["--import", "tsx", "demo/server.ts"], {
  stdio: "inherit",
  env: { ...process.env, PORT: String(SERVER_PORT) },
});
const app = spawn("expo", ["start", "--web", "--offline", "--port", String(APP_PORT)], { stdio: "inherit" });

/**
 * Whichever ends first takes the other along and gives its status. Ctrl+C, or an end by a signal
 * (null), leaves with 0.
 */
function end(status: number | null) {
  server.kill();
  app.kill();
  process.exit(status ?? 0);
}
server.on("exit", end);
app.on("exit", end);
process.on("SIGINT", () => end(0));
process.on("SIGTERM", () => end(0));

/** Has the app bundled once, so that the first page opens at once and what follows stays the last on the screen. */
async function firstBundle(): Promise<void> {
  // While the app doesn't answer, or its page has no script yet, this tries again after half a
  // second. Reading the script to its end waits for the bundle.
  const page = await fetch(APP).catch(() => null);
  const script = /<script src="([^"]+)"/.exec((await page?.text()) ?? "")?.[1];
  if (script) return void (await (await fetch(new URL(script, APP))).text());
  await new Promise((resolve) => setTimeout(resolve, 500));
  return firstBundle();
}
await firstBundle();

const accounts = people()
  .filter(({ demo }) => !demo)
  .map(({ email, role, fullName }) => `  ${email.padEnd(32)} ${role.padEnd(11)} ${fullName}`);
const rare = RARE_BLOCKS.map(([block, email, title]) => `  ${block.padEnd(38)} ${email.padEnd(32)} ${title}`);
console.log(`
${accounts.join("\n")}

What few requests show:
${rare.join("\n")}

Password ${PASSWORD}, code for a new device ${LOGIN_CODE}.
The demo server:  http://localhost:${SERVER_PORT}
The app:          ${APP}
`);
