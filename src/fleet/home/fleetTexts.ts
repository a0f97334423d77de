/*
 * Turns the records of the fleet's home into Russian display texts: tiles, lines with a kind and a
 * tone, and plain sentences. The functions are independent of one another and keep no state; each
 * takes one record or list and returns data for the UI to draw. Missing values are settled here,
 * either by a wording of their own or by passing a falsy part to `dots` in place of a text. Sums
 * and dates go through the shared formatters, so no function here builds such a format by hand.
 */
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { formatRub } from "@/model/money/roubles";
import { DOWNTIME_CATEGORY_LABELS } from "@/model/operator/downtimes";
import { STATUS_META } from "@/model/requests/requestCodes";
import { dots, plural } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import { formatMonth } from "@/model/time/months";
import type { Line } from "@/ui/Lines";
import { equipmentLocationNote } from "../equipmentLocation";
import { fleetSiteState } from "../fleetSiteState";
import type { Tile } from "../Tiles";
import type {
  FleetBudget,
  FleetIdleMachine,
  FleetOverview,
  FleetPartsOrder,
  FleetReplacement,
  FleetStoppedMachine,
} from "./fleetRecords";

export function fleetTiles(overview: FleetOverview): Tile[] {
  const { total, working, down, downCostPerDay, estimatesPending, documents } = overview;
  const { expired, soon } = documents;
  // These two tiles stand even when their numbers are 0, so a fleet without trouble still gets a
  // row; the later ones are added only when there is something to count.
  const tiles: Tile[] = [
    { label: "В работе", value: `${working} из ${total}` },
    {
      label: "Стоят",
      value: String(down),
      tone: down > 0 ? "warn" : undefined,
      note: downCostPerDay > 0 ? `${formatRub(downCostPerDay)} в сутки` : undefined,
    },
  ];
  if (estimatesPending > 0)
    tiles.push({ label: "Сметы ждут решения", value: String(estimatesPending), tone: "warn" });
  if (expired + soon > 0) {
    // One expired document is enough for the stronger tone. With 2 expired and 3 soon the tile
    // shows 5 in "crit" with both parts in the note; with 0 and 3 it shows 3 in "warn".
    const tone = expired > 0 ? "crit" : "warn";
    const note = `истекли ${expired} · скоро ${soon}`;
    tiles.push({ label: "Документы", value: String(expired + soon), tone, note });
  }
  return tiles;
}

/**
 * Expects at least one machine: an empty list would leave nothing between the colon and the dash.
 * The "idle" row of the section table passes only for a list that has entries.
 */
export function idleText(idle: readonly FleetIdleMachine[]): string {
  const machines = idle.map(
    ({ inventoryNumber, days }) =>
      `${inventoryNumber} (${days} ${plural(days, "раб. день", "раб. дня", "раб. дней")})`,
  );
  return `Без работы: ${machines.join(", ")} — с машинистом, без смен и простоя`;
}

export const stoppedTitle = (machines: readonly FleetStoppedMachine[]) =>
  `Стоят и в ремонте · ${machines.length}`;

/**
 * A null `downtime` means that the machine goes on working until its repair, hence the calmer
 * tone. The `!!` before the cost turns both null and 0 into false, so a zero sum never reaches
 * `dots` as the number 0.
 */
export function stoppedLines({ inventoryNumber, model, downtime, repair }: FleetStoppedMachine): Line[] {
  return [
    dots(inventoryNumber, model),
    downtime
      ? {
          text: dots(
            `Стоит ${downtime.days} ${plural(downtime.days, "сутки", "суток", "суток")}`,
            !!downtime.cost && formatRub(downtime.cost),
            DOWNTIME_CATEGORY_LABELS[downtime.category],
          ),
          kind: "secondary",
          tone: "warn",
        }
      : { text: "В ремонте, работает", kind: "secondary", tone: "smoke" },
    {
      text: repair
        ? dots(repair.number, STATUS_META[repair.status].label.toLowerCase(), repair.who)
        : "Заявки нет",
      kind: "secondary",
    },
  ];
}

export function partsOrderLines(order: FleetPartsOrder): Line[] {
  const { quoteNumber, overdue, closedShort, expectedBy, originalExpectedBy, parts } = order;
  // A short close is tested first and hides an overdue delivery in the wording, but the tone below
  // looks at `overdue` alone. An order that is both therefore reads as closed short and still gets
  // "crit".
  const state = closedShort
    ? "Заказ закрыт с недопоставкой"
    : overdue
      ? "Поставка просрочена"
      : "Ждём запчасти";
  // A kept first date means that the day was moved, which changes the verb and adds the first day
  // at the end. Without `expectedBy` the verb is not used at all.
  const expected = originalExpectedBy ? "уточнено на" : "ожидаем к";
  return [
    {
      text: dots(
        state,
        expectedBy && `${expected} ${formatIsoDate(expectedBy)}`,
        originalExpectedBy && `первоначально ${formatIsoDate(originalExpectedBy)}`,
      ),
      kind: "secondary",
      tone: overdue ? "crit" : "warn",
    },
    { text: parts.map(({ name, article }) => `${name} (${article})`).join(", "), kind: "secondary" },
    { text: `Открыть заказ ${quoteNumber}`, kind: "secondary", tone: "blazeText" },
  ];
}

/** A machine of a site's list, and why it does not work. */
export function siteMachineText(machine: Equipment, overview: FleetOverview | undefined) {
  const { id, inventoryNumber, model, operators = [], location } = machine;
  // Takes the first word of each full name. The trim matters, because a leading space would make
  // the split begin with an empty string. No operators join to an empty string, which the fallback
  // below replaces.
  const drivers = operators.map(({ fullName }) => fullName.trim().split(/\s+/)[0]).join(", ");
  const place = location && equipmentLocationNote(location);
  // Until the overview is there the state is null, so the machine can be listed before anyone
  // knows why it stands.
  return {
    text: dots(inventoryNumber, model, drivers || "без машиниста", place),
    state: overview ? fleetSiteState(id, overview) : null,
  };
}

export function budgetMonths({ months, totals }: FleetBudget): { total: string; parts: string }[] {
  // Both lists are matched to the months by position, so their order must be the same as that of
  // `months`. A list that is too short counts as 0: maintenance of 12000 with no repairs entry
  // gives a total of 12000.
  return months.map((month, index) => {
    const maintenance = totals.maintenance[index] ?? 0;
    const repairs = totals.repairs[index] ?? 0;
    return {
      total: `${formatMonth(month)}: ${formatRub(maintenance + repairs)}`,
      parts: ` · ТО ${formatRub(maintenance)} · ремонты ${formatRub(repairs)}`,
    };
  });
}

export function replacementLines(row: FleetReplacement["rows"][number]): Line[] {
  const { equipment, perHour, trendPercent } = row;
  // Only a rise needs its sign written, as a negative number brings its own: 12 becomes "+12 %",
  // -5 stays "-5 %" and 0 has no sign. The test is against null, so a trend of 0 is still shown.
  const trend = trendPercent !== null && `${trendPercent > 0 ? "+" : ""}${trendPercent} % за полгода`;
  return [
    dots(equipment.inventoryNumber, equipment.model),
    { text: dots(perHour !== null && `${formatRub(perHour)} на моточас`, trend), kind: "secondary" },
  ];
}
