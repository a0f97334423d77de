/*
 * Turns a table of sample machines into records tied to the sites of the same world, and answers
 * the calls that list them or read one. Access goes through the site: a user sees the machines
 * whose site belongs to their company. Nothing here changes a machine after the world is built.
 */
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { EQUIPMENT_KINDS } from "@/model/equipment/equipmentKinds";
import { notFound } from "../http";
import { part } from "../part";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import type { Site } from "./sites";
import type { Person } from "./users";

/**
 * Holds the site itself and not its id, so a change to that site object shows on its machines at
 * once.
 */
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
 * The kind is narrower here than in Machine, so the type check catches a misspelt kind in the
 * table.
 */
type Row = [
  inventoryNumber: string,
  kind: (typeof EQUIPMENT_KINDS)[number],
  manufacturer: string,
  model: string,
  year: number,
  engineHours: number,
  site: string,
];

/**
 * The position of a row gives the machine its id, so add new rows at the end: one put in between
 * would shift the ids of all that follow. The last column must repeat the name of a site letter
 * for letter.
 */
const ROWS: Row[] = [
  ["Э-14", "Экскаватор", "Горан", "ЭГ-380", 2021, 6420, "Карьер «Сосновый»"],
  ["Б-03", "Бульдозер", "Тайгар", "Т-16Б", 2019, 9875, "Карьер «Сосновый»"],
  ["П-21", "Фронтальный погрузчик", "Ладвик", "ФП-60", 2023, 2110, "Карьер «Сосновый»"],
  ["К-07", "Гусеничный кран", "Ладвик", "ГК-80", 2020, 5040, "Мост через Сестру"],
  ["Э-02", "Мини-экскаватор", "Горан", "МГ-35", 2022, 1890, "Мост через Сестру"],
  ["ТР-1", "Трактор", "Тайгар", "ТК-240", 2018, 7300, "Ферма «Заречье»"],
  ["ЭП-5", "Экскаватор-погрузчик", "Горан", "ЭП-90", 2021, 4120, "Ферма «Заречье»"],
  ["ИСП-1", "Экскаватор", "Горан", "ЭГ-500", 2026, 310, "Испытательный полигон"],
  ["ИСП-2", "Фронтальный погрузчик", "Горан", "ФГ-75", 2026, 145, "Испытательный полигон"],
  ["КК-11", "Экскаватор", "Горан", "ЭГ-380", 2022, 5210, "Карьер «Красный Камень»"],
  ["КК-12", "Экскаватор", "Горан", "ЭГ-380", 2022, 5480, "Карьер «Красный Камень»"],
  ["КК-30", "Карьерный самосвал", "Горан", "СГ-45", 2020, 11200, "Карьер «Красный Камень»"],
  ["КК-31", "Карьерный самосвал", "Горан", "СГ-45", 2020, 10950, "Карьер «Красный Камень»"],
  ["БЛ-101", "Карьерный самосвал", "Горан", "СГ-45", 2021, 9320, "Белый Лог, северный борт"],
  ["БЛ-102", "Карьерный самосвал", "Горан", "СГ-45", 2021, 9015, "Белый Лог, северный борт"],
  ["БЛ-201", "Экскаватор", "Горан", "ЭГ-500", 2023, 3850, "Белый Лог, южный борт"],
  ["БЛ-301", "Бульдозер", "Тайгар", "Т-25Б", 2020, 8760, "Белый Лог, южный борт"],
];

/**
 * Needs the world's sites to be there already, as each row looks up its site by name and the first
 * match counts. Numbering starts at 1, so "Э-14" gets sampleId("machine", 1).
 */
const sample = ({ sites }: World): Machine[] =>
  ROWS.map(([inventoryNumber, kind, manufacturer, model, year, engineHours, siteName], index) => ({
    id: sampleId("machine", index + 1),
    inventoryNumber,
    kind,
    manufacturer,
    model,
    year,
    engineHours,
    site: sites.find(({ name }) => name === siteName)!,
  }));

export const equipment = part(sample, (routes, world) => {
  // Worked out anew for each call from the world's current list.
  const machinesOf = ({ company }: Person) => world.equipment.filter(({ site }) => site.company === company);

  routes.get("/equipment", (c) => {
    const items = machinesOf(c.var.user).map(shown);
    return c.json({ items, total: items.length });
  });

  routes.get("/equipment/:id", (c) => {
    // Looks only among the user's own machines, so one of another company is answered as not
    // found.
    const machine = machinesOf(c.var.user).find(({ id }) => id === c.req.param("id"));
    if (!machine) throw notFound("Машина не найдена");
    return c.json(shown(machine));
  });
});

/**
 * Leaves the site out of the answer and keeps only its client's id, or null where the site has no
 * client. The last service is set 430 hours back: the bulldozer "Б-03" with 9875 hours shows 9445,
 * which leaves 70 of the 500 hours between services.
 */
function shown({ site, ...machine }: Machine): Equipment {
  return {
    ...machine,
    inventoryNumberIsFallback: false,
    isActive: true,
    plateNumber: null,
    serialNumber: null,
    serviceIntervalHours: 500,
    lastServiceHours: machine.engineHours - 430,
    warrantyUntil: null,
    commissionedAt: null,
    clientId: site.client?.id ?? null,
    branchName: null,
    downtimeCostPerDay: null,
    permitCategory: null,
  };
}
