import { documentFile, readJson, writeText } from "@/device/files";
import { inOrder } from "@/device/inOrder";

interface Site {
  id: string;
  name: string;
}

/** The site chosen at the last start on each machine, by the machine's id. */
type LastSites = Record<string, Site>;

const FILE = "shift-last-site.json";
const inFile = inOrder();

async function lastSites(): Promise<LastSites> {
  const stored = await readJson(documentFile(FILE)).catch(() => null);
  return typeof stored === "object" && !Array.isArray(stored) ? { ...stored } : {};
}

/** Never fails. */
export async function lastSite(equipmentId: string): Promise<Site | null> {
  const site = (await lastSites())[equipmentId];
  return site?.id && site.name ? site : null;
}

/** Fails when it can't be written to the phone. */
export const rememberSite = (equipmentId: string, site: Site | null): Promise<void> =>
  inFile(async () => {
    const { [equipmentId]: _, ...others } = await lastSites();
    const sites = site ? { ...others, [equipmentId]: { id: site.id, name: site.name } } : others;
    await writeText(documentFile(FILE), JSON.stringify(sites));
  });
