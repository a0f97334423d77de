/*
 * Describes the query for sites, cached apart for each client id sent.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Site } from "@/model/company/siteBodies";

export const sitesForPastRepair = (clientId: string) =>
  read<Site[]>(["sites", clientId], at("sites"), { query: { clientId } });
