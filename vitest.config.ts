import { globSync, readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { defineConfig } from "vitest/config";

const TESTS = "{src,demo,scripts}/**/*.test.ts";

// Mocks, clocks, files and the session outlast a test file: whoever works with them keeps to himself. All others
// share their modules, which takes half the time.
const isService = (file: string) =>
  /^src\/(core|device|media|sync)\//.test(file) || /\bvi\b|"@\/device\//.test(readFileSync(file, "utf8"));
const services = globSync(TESTS).filter(isService);

export default defineConfig({
  resolve: {
    alias: { "@": fileURLToPath(new URL("./src", import.meta.url)) },
    // The memory versions of device/ stand in for the phone.
    extensions: [".memory.ts", ".ts", ".tsx", ".mjs", ".js", ".json"],
  },
  test: {
    // The first call to a demo server loads every record format, which takes a busy machine seconds.
    testTimeout: 30_000,
    projects: [
      { extends: true, test: { name: "rules", include: [TESTS], exclude: services, isolate: false } },
      { extends: true, test: { name: "services", include: services } },
    ],
  },
});
