/*
 * Finds the Chromium that the browser tests run in. A path from the settings comes first, then a
 * search through PATH. As root on a system with apt-get it installs the browser and searches
 * again; elsewhere it ends the process with a message.
 */
import { execFileSync } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

/** The one without windows walks the roads a third faster. */
const SHELL = "chromium-headless-shell";
/**
 * The order decides within one folder; an earlier folder of PATH wins over a better name in a
 * later one.
 */
const NAMES = [SHELL, "chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

function onPath(): string | undefined {
  const folders = (process.env.PATH ?? "").split(delimiter);
  return folders.flatMap((folder) => NAMES.map((name) => join(folder, name))).find(isExecutable);
}

/**
 * `accessSync` throws for a missing file too, which counts as no.
 */
function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/**
 * Windows has no `getuid`, hence the optional call.
 */
const isRootOnDebian = () => process.getuid?.() === 0 && isExecutable("/usr/bin/apt-get");

/** The browser for the roads: the one of the setting CHROMIUM_PATH, else the one on PATH. */
export function findChromium(): string {
  // With `||` an empty setting counts as none.
  const found = process.env.CHROMIUM_PATH || onPath();
  if (found) return found;
  if (isRootOnDebian()) {
    console.log("Installing Chromium…");
    execFileSync("apt-get", ["update", "-qq"], { stdio: "inherit" });
    execFileSync("apt-get", ["install", "-y", "-qq", SHELL], {
      stdio: ["ignore", "ignore", "inherit"],
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    });
    const installed = onPath();
    if (installed) return installed;
  }
  console.error("The roads need Chromium: install it, or name it in the setting CHROMIUM_PATH.");
  process.exit(1);
}
