import { appConfig } from "@/device/appConfig";
import { buildString, webUrlFor } from "@/device/settings";

const root = buildString("apiUrl") ?? "http://localhost:3001";

export const API_PREFIX = `${root}/api/v1`;
export const CLIENT_TAG = `android/${appConfig.version || "?"}`;

/** Time limit of a call with a JSON body or none, and of one with a form. */
export const TIMEOUT_MS = 30_000;
export const UPLOAD_TIMEOUT_MS = 120_000;

export const apiBaseUrl = (): string => root;
export const webUrl = (): string => webUrlFor(root, buildString("webUrl"));
