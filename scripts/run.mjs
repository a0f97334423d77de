// Runs on whatever Node there is: installs what is missing, then hands over to the project's own Node.
import { spawnSync } from "node:child_process";
import { copyFileSync, existsSync, readFileSync } from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";

const root = fileURLToPath(new URL("..", import.meta.url));
const modules = join(root, "node_modules");
const lock = join(root, "package-lock.json");
/**
 * A copy of the lock file inside node_modules: deleting that folder deletes the mark too, and the
 * next run installs again.
 */
const installedLock = join(modules, ".installed-lock.json");

const read = (file) => (existsSync(file) ? readFileSync(file, "utf8") : null);

function run(command, args, env = process.env) {
  // The status is null when a signal ended the command or it never started; that leaves with 1.
  const { status } = spawnSync(command, args, {
    cwd: root,
    stdio: "inherit",
    env,
    shell: process.platform === "win32",
  });
  if (status !== 0) process.exit(status ?? 1);
}

if (read(installedLock) !== read(lock)) {
  console.log("Installing the packages…");
  run("npm", ["ci", "--include=dev", "--no-audit", "--no-fund", "--loglevel=error"]);
  // Reached only if the install succeeded, as `run` exits otherwise.
  copyFileSync(lock, installedLock);
}

const [task, ...args] = process.argv.slice(2);
const bin = join(modules, ".bin");
// With `test` as the task this runs scripts/test.ts. `bin` leads PATH, so its commands resolve to
// the project's packages first.
run(join(bin, "node"), ["--import", "tsx", join("scripts", `${task}.ts`), ...args], {
  ...process.env,
  PATH: [bin, process.env.PATH].join(delimiter),
  EXPO_NO_TELEMETRY: "1",
});
