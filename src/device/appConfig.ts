import Constants from "expo-constants";

/** What a build carries: its version and its settings. */
export const appConfig: { version?: string; extra?: unknown } = {
  version: Constants.expoConfig?.version,
  extra: Constants.expoConfig?.extra,
};
