import type { AppVersionInfo } from "@/core/appVersion";
import { subsystem } from "../subsystem";

const sample = (): AppVersionInfo => ({
  minVersion: "0.1.20",
  latest: {
    version: "1.0.0",
    url: "http://localhost:3001/kalvor.apk",
    notes: null,
    publishedAt: null,
    sizeBytes: null,
    certSha256: null,
  },
});

/** The versions of the app that the platform offers. */
export const appReleases = subsystem(sample);
