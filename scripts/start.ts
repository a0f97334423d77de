import { spawn } from "node:child_process";
import { LOGIN_CODE, PASSWORD, people } from "../demo/parts/users";

// The demo server and the app in the browser, side by side; both end together.
const server = spawn("node", ["--import", "tsx", "demo/server.ts"], { stdio: "inherit" });
const app = spawn("expo", ["start", "--web", "--offline", "--port", "8081"], { stdio: "inherit" });

console.log(`
The app:          http://localhost:8081
The demo server:  http://localhost:3001

Password ${PASSWORD}, code for a new device ${LOGIN_CODE}:`);
for (const { email, role, fullName, demo } of people()) {
  if (!demo) console.log(`  ${email.padEnd(32)} ${role.padEnd(11)} ${fullName}`);
}
console.log();

function end(status: number | null) {
  server.kill();
  app.kill();
  process.exit(status ?? 0);
}
server.on("exit", end);
app.on("exit", end);
process.on("SIGINT", () => end(0));
process.on("SIGTERM", () => end(0));
