import { execFileSync, spawnSync } from "node:child_process";
import { findChromium } from "./chromium";

// Every check of the project, in the order in which a fault is cheapest to learn.
const STEPS: [name: string, command: string, ...args: string[]][] = [
  ["Format and lint", "biome", "ci", "--error-on-warnings", "."],
  ["Route types", "expo", "customize", "tsconfig.json"],
  ["Types", "tsc", "--noEmit"],
  ["Rules and services", "vitest", "run"],
  ["Android bundle", "expo", "export", "--platform", "android", "--output-dir", "dist/android"],
  ["Browser build", "expo", "export", "--platform", "web", "--output-dir", "dist/web"],
  ["Roads in the browser", "playwright", "test", "--config", "e2e/playwright.config.ts"],
];

/** The roads to walk alone, by the names of their files. */
const roads = process.argv.slice(2);
const steps = roads.length > 0 ? STEPS.slice(-2) : STEPS;
steps.at(-1)?.push(...roads);

const chromium = findChromium();
const env = { ...process.env, CI: "1", EXPO_OFFLINE: "1", CHROMIUM_PATH: chromium };

for (const [name, command, ...args] of steps) {
  console.log(`\n— ${name}`);
  const { status } = spawnSync(command, args, { stdio: "inherit", env });
  if (status !== 0) {
    console.error(`\n${name}: failed`);
    process.exit(status ?? 1);
  }
  // The route types come with edits that the file has already; whatever else it changed is undone.
  if (command === "expo" && args[0] === "customize") restoreTsconfig();
}

function restoreTsconfig() {
  execFileSync("biome", ["format", "--write", "tsconfig.json"], { stdio: "ignore" });
}
