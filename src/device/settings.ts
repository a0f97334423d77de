import { appConfig } from "./appConfig";

/** The value at a path of names joined by "."; nothing as soon as the way leads through no object. */
export function extraValue(tree: unknown, path: string): unknown {
  let value = tree;
  for (const name of path.split(".")) {
    if (typeof value !== "object" || value === null || Array.isArray(value)) return undefined;
    value = Object.hasOwn(value, name) ? (value as Record<string, unknown>)[name] : undefined;
  }
  return value;
}

/** A build setting, or undefined when it is missing, blank or no text. */
export function buildString(path: string): string | undefined {
  const value = extraValue(appConfig.extra, path);
  return typeof value === "string" ? value.trim() || undefined : undefined;
}

export function buildBool(path: string): boolean {
  return extraValue(appConfig.extra, path) === true;
}

/** The web site that belongs to a server, unless the build names one. */
export function webUrlFor(apiUrl: string, webUrl?: string): string {
  if (webUrl) return webUrl.replace(/\/+$/, "");
  if (apiUrl.includes(":3001")) return apiUrl.replace(":3001", ":3000");
  return apiUrl.replace("://api.", "://");
}
