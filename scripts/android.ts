import { spawnSync } from "node:child_process";

// Builds the app and starts it on a connected phone or emulator. Needs the Android SDK. The phone reaches the demo
// server of this computer through the cable.
spawnSync("adb", ["reverse", "tcp:3001", "tcp:3001"], { stdio: "ignore" });
const { status } = spawnSync("expo", ["run:android", ...process.argv.slice(2)], { stdio: "inherit" });
process.exit(status ?? 1);
