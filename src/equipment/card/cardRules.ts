/*
 * Holds the card's rules and texts as plain functions of their arguments, without hooks or
 * requests. One group decides what a viewer may do with a history row or file, and in it engineers
 * are limited to their own work while other roles pass. The other turns records into labels and
 * lines for the sections. The current time is passed in, which lets the tests fix it.
 */
import type { SessionUser } from "@/model/account/sessionUser";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { ArchiveFile } from "@/model/requests/archiveFiles";
import { REQUEST_TYPE_LABELS } from "@/model/requests/requestCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots, plural } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import { ownInventoryNumber } from "../inventoryNumber";
import { maintenanceStatus, maintenanceText } from "../maintenance";
import { isUnderWarranty } from "../warranty";
import type { ChangedPart, EquipmentHistoryRow, ExternalRepair } from "./historyRecords";

/**
 * Just the two fields that the rules read, so a whole session user fits and so does a small
 * literal.
 */
type Viewer = Pick<SessionUser, "id" | "role">;

interface PassportRow {
  label: string;
  value: string;
}

export function passportRows(machine: Equipment, ownerName: string | undefined, now: Date): PassportRow[] {
  const { engineHours, branchName, plateNumber, serialNumber, year, warrantyUntil } = machine;
  const maintenance = maintenanceStatus(machine);
  const rows: [label: string, value: string | false | null | undefined][] = [
    ["Владелец", !machine.clientId && (ownerName ?? "Моя техника")],
    ["Моточасы", `${formatNumber(engineHours)} мото·ч`],
    ["Инвентарный номер", ownInventoryNumber(machine)],
    ["Филиал", branchName],
    ["Госномер", plateNumber],
    ["Заводской номер", serialNumber],
    ["Год выпуска", !!year && String(year)],
    ["Гарантия", warrantyText(warrantyUntil, now)],
    ["Плановое ТО", maintenance && maintenanceText(maintenance)],
  ];
  // Drops rows whose value is false, null, undefined or an empty string. Engine hours of 0 still
  // show, because the value tested is the finished text and not the number.
  return rows.flatMap(([label, value]) => (value ? [{ label, value }] : []));
}

function warrantyText(until: string | null | undefined, now: Date): string {
  if (!until) return "нет";
  // With now on 2026-12-23 and a warranty until 2026-12-22 this gives "закончилась 22.12.2026".
  return `${isUnderWarranty(until, now) ? "до" : "закончилась"} ${formatIsoDate(until)}`;
}

/** Engineers open only the requests that they did themselves, and nobody a repair from before. */
export function isOpenable(row: EquipmentHistoryRow, viewer: Viewer): boolean {
  // A request without an engineer compares undefined with the viewer's id, so it stays closed to
  // engineers.
  return !row.importedAt && (viewer.role !== "ENGINEER" || row.engineer?.id === viewer.id);
}

export function isDeletable(row: EquipmentHistoryRow, viewer: Viewer): boolean {
  // Needs importedAt, the opposite of isOpenable: no row is both openable and deletable.
  return !!row.importedAt && (viewer.role !== "ENGINEER" || row.createdById === viewer.id);
}

/** Engineers add photos and videos to what they did or recorded themselves. */
export function isOwnRepair({ createdById, engineer }: EquipmentHistoryRow, viewer: Viewer): boolean {
  return viewer.role !== "ENGINEER" || createdById === viewer.id || engineer?.id === viewer.id;
}

export const isOwnFile = ({ createdById }: Pick<ArchiveFile, "createdById">, viewer: Viewer) =>
  viewer.role !== "ENGINEER" || createdById === viewer.id;

/**
 * The closing date wins over the creation date. Hours are compared with null, so a reading of 0 is
 * still written.
 */
export function historyCaption(row: EquipmentHistoryRow): string {
  const { type, closedAt, createdAt, engineer, equipmentHoursAtWork: hours } = row;
  return dots(
    REQUEST_TYPE_LABELS[type],
    formatDate(closedAt ?? createdAt),
    engineer?.fullName,
    hours !== null && `${formatNumber(hours)} мото·ч`,
  );
}

export const spentParts = (parts: EquipmentHistoryRow["parts"]) =>
  `Запчасти: ${parts.map(({ name, quantity, unit }) => `${name} — ${formatNumber(quantity)} ${unit}`).join("; ")}`;

export const changedPart = ({ name, article, quantity, unit, times }: ChangedPart) => ({
  label: dots(name, article),
  value: dots(`${formatNumber(quantity)} ${unit}`, `${times} ${plural(times, "раз", "раза", "раз")}`),
});

/**
 * Any status other than CLOSED reads as awaiting acceptance.
 */
export const externalRepairLines = (repair: ExternalRepair) => [
  dots(repair.number, REQUEST_TYPE_LABELS[repair.type]),
  dots(
    formatDate(repair.repairedAt),
    repair.status === "CLOSED" ? "Приняты" : "Ожидают приёмки",
    repair.equipmentHoursAtWork !== null && `${repair.equipmentHoursAtWork} моточасов`,
  ),
];
