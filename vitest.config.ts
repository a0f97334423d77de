import { fileURLToPath } from "node:url";
import { defineConfig } from "vitest/config";

export default defineConfig({
  resolve: {
    alias: { "@": fileURLToPath(new URL("./src", import.meta.url)) },
    // The memory versions of device/ stand in for the phone.
    extensions: [".memory.ts", ".ts", ".tsx", ".mjs", ".js", ".json"],
  },
  test: {
    include: ["{src,demo,scripts}/**/*.test.ts"],
    // The first call to a demo server loads every record format, which takes a busy machine seconds.
    testTimeout: 30_000,
  },
});
