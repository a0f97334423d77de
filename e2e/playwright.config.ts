import { defineConfig } from "@playwright/test";

// Ports of their own, so that the roads can be walked beside a running `npm start`.
export const APP = "http://localhost:8090";
export const SERVER = "http://localhost:3001";

export default defineConfig({
  testDir: ".",
  testMatch: "*.test.ts",
  outputDir: "../test-results",
  // One demo server holds the data of all roads.
  workers: 1,
  timeout: 90_000,
  expect: { timeout: 15_000 },
  reporter: [["list"]],
  use: {
    baseURL: APP,
    browserName: "chromium",
    launchOptions: { executablePath: process.env.CHROMIUM_PATH },
    viewport: { width: 390, height: 844 },
    locale: "ru-RU",
    screenshot: "only-on-failure",
  },
  webServer: [
    {
      command: "node --import tsx scripts/webBuild.ts",
      url: APP,
      cwd: "..",
      reuseExistingServer: !process.env.CI,
    },
    {
      command: "node --import tsx demo/server.ts",
      url: `${SERVER}/demo/log`,
      cwd: "..",
      reuseExistingServer: !process.env.CI,
    },
  ],
});
