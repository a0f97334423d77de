/*
 * Turns a compact table of machines into full records with fixed ids. The site key in the last
 * column is replaced by the record from SITES, and through that site a machine also gets its
 * company and client, for which it has no fields of its own.
 */
import type { EQUIPMENT_KINDS } from "@/model/equipment/equipmentKinds";
import { sampleId } from "./ids";
import { SITES, type Site, type SiteKey } from "./sites";

export interface Machine {
  id: string;
  inventoryNumber: string;
  kind: string;
  manufacturer: string;
  model: string;
  year: number;
  engineHours: number;
  site: Site;
}

/**
 * A row is a tuple so that it fits on one line, while the compiler still checks its kind and site
 * against the known lists.
 */
type Row = [
  inventoryNumber: string,
  kind: (typeof EQUIPMENT_KINDS)[number],
  manufacturer: string,
  model: string,
  year: number,
  engineHours: number,
  site: SiteKey,
];

/**
 * Add new rows at the end. The place in the list makes the id, Э-14 being 1 and БЛ-301 being 17,
 * so a row put in between shifts the ids of those below it.
 */
const ROWS: Row[] = [
  ["Э-14", "Экскаватор", "Горан", "ЭГ-380", 2021, 6420, "pines"],
  ["Б-03", "Бульдозер", "Тайгар", "Т-16Б", 2019, 9875, "pines"],
  ["П-21", "Фронтальный погрузчик", "Ладвик", "ФП-60", 2023, 2110, "pines"],
  ["К-07", "Гусеничный кран", "Ладвик", "ГК-80", 2020, 5040, "bridge"],
  ["Э-02", "Мини-экскаватор", "Горан", "МГ-35", 2022, 1890, "bridge"],
  ["ТР-1", "Трактор", "Тайгар", "ТК-240", 2018, 7300, "farm"],
  ["ЭП-5", "Экскаватор-погрузчик", "Горан", "ЭП-90", 2021, 4120, "farm"],
  ["ИСП-1", "Экскаватор", "Горан", "ЭГ-500", 2026, 310, "range"],
  ["ИСП-2", "Фронтальный погрузчик", "Горан", "ФГ-75", 2026, 145, "range"],
  ["КК-11", "Экскаватор", "Горан", "ЭГ-380", 2022, 5210, "stone"],
  ["КК-12", "Экскаватор", "Горан", "ЭГ-380", 2022, 5480, "stone"],
  ["КК-30", "Карьерный самосвал", "Горан", "СГ-45", 2020, 11200, "stone"],
  ["КК-31", "Карьерный самосвал", "Горан", "СГ-45", 2020, 10950, "stone"],
  ["БЛ-101", "Карьерный самосвал", "Горан", "СГ-45", 2021, 9320, "north"],
  ["БЛ-102", "Карьерный самосвал", "Горан", "СГ-45", 2021, 9015, "north"],
  ["БЛ-201", "Экскаватор", "Горан", "ЭГ-500", 2023, 3850, "south"],
  ["БЛ-301", "Бульдозер", "Тайгар", "Т-25Б", 2020, 8760, "south"],
];

/**
 * Machines on the same site share one Site object, so a change made to it would show on each of
 * them.
 */
export const MACHINES: Machine[] = ROWS.map(
  ([inventoryNumber, kind, manufacturer, model, year, engineHours, site], index) => ({
    id: sampleId("machine", index + 1),
    inventoryNumber,
    kind,
    manufacturer,
    model,
    year,
    engineHours,
    site: SITES[site],
  }),
);
