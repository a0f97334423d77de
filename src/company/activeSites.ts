import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Site } from "@/model/company/siteBodies";

/** The company's work sites in use. */
export const activeSites = () =>
  read<Site[]>(["sites", "active"], at("sites"), { query: { isActive: "true" } });
