/**
 * Fixed version and empty settings, with no need of Expo's constants.
 */
export const appConfig: { version?: string; extra?: unknown } = { version: "1.0.0", extra: {} };
