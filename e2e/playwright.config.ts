import { defineConfig } from "@playwright/test";

// The phones of the users: late in the evening another zone would have another day than the company.
process.env.TZ = "Europe/Moscow";

// Ports of their own, so that roads can be walked beside a running `npm start` and beside each other.
const appPort = process.env.ROAD_APP_PORT ?? "8090";
const serverPort = process.env.ROAD_SERVER_PORT ?? "3091";
/** Where the build looks for its server. */
export const BUILT_SERVER = "http://localhost:3001";
export const SERVER = `http://localhost:${serverPort}`;
const APP = `http://localhost:${appPort}`;

export default defineConfig({
  testDir: ".",
  testMatch: "*.test.ts",
  outputDir: `../test-results/${appPort}`,
  fullyParallel: true,
  // Each step has a limit of its own: this one is for the longest road on a busy machine.
  timeout: 180_000,
  // A road that needs its second try is named as flaky at the end of the run.
  retries: 1,
  expect: { timeout: 15_000 },
  reporter: [["list"]],
  use: {
    baseURL: APP,
    browserName: "chromium",
    launchOptions: {
      executablePath: process.env.CHROMIUM_PATH,
      // Without a locale the browser can't write Russian file names.
      env: { ...process.env, LANG: "C.UTF-8" },
      // The browser finds the roads' server at the address in the build, so that one build serves every port.
      args: [`--host-resolver-rules=MAP localhost:3001 localhost:${serverPort}`],
    },
    viewport: { width: 390, height: 844 },
    locale: "ru-RU",
    screenshot: "only-on-failure",
    actionTimeout: 15_000,
  },
  webServer: [
    { command: "node --import tsx scripts/webBuild.ts", url: APP, cwd: "..", env: { PORT: appPort } },
    {
      command: "node --import tsx demo/server.ts",
      url: `${SERVER}/demo/log`,
      cwd: "..",
      env: { PORT: serverPort },
    },
  ],
});
