import { typedEngineHours } from "@/equipment/typedEngineHours";
import {
  PRIORITY_LABELS,
  type Priority,
  REQUEST_TYPE_LABELS,
  type RequestType,
} from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatDateTimeInput, parseDateTimeInput } from "@/model/time/dateInput";

/** The fields of the form, by the names under which the server knows them. */
const LABELS = {
  title: "Что случилось",
  description: "Подробное описание",
  type: "Вид работ",
  priority: "Приоритет",
  plannedAt: "Плановый срок",
  plannedHours: "Длительность работ, ч",
  equipmentId: "Техника",
  siteId: "Объект",
  reportedEngineHours: "Моточасы со слов заказчика",
  contactName: "Контакт на объекте",
  contactPhone: "Телефон для связи",
} as const;
export type EditName = keyof typeof LABELS;
export type EditTexts = Readonly<Record<EditName, string>>;

export function editTexts(request: RequestDetail): EditTexts {
  return {
    title: request.title,
    description: request.description,
    type: request.type,
    priority: request.priority,
    plannedAt: formatDateTimeInput(request.plannedAt),
    plannedHours: String(request.plannedHours ?? "").replace(".", ","),
    equipmentId: request.equipment.id,
    siteId: request.site.id,
    reportedEngineHours: String(request.reportedEngineHours ?? ""),
    contactName: request.contactName ?? "",
    contactPhone: request.contactPhone ?? "",
  };
}

/** Not a number for a text that is none. */
export function typedHours(text: string): number | null {
  return text.trim() ? Number(text.trim().replace(",", ".")) : null;
}

export function hoursError({ plannedHours }: Pick<EditTexts, "plannedHours">): string | undefined {
  return Number.isNaN(typedHours(plannedHours)) ? "Часы — числом, например 2,5" : undefined;
}

export function dateError({ plannedAt }: Pick<EditTexts, "plannedAt">): string | undefined {
  return plannedAt.trim() && !parseDateTimeInput(plannedAt)
    ? "Формат: 31.12.2027 или 31.12.2027 10:00"
    : undefined;
}

/** Work that has been handed in was done on this machine. */
export const isHandedIn = ({ status }: Pick<RequestDetail, "status">) => status === "COMPLETED_BY_ENGINEER";

/** What is sent; nothing while a text can't be. */
export function editBody(typed: EditTexts, request: Pick<RequestDetail, "status">) {
  const { title, description, equipmentId } = typed;
  if (title.trim().length < 3 || !description.trim() || dateError(typed) || hoursError(typed)) return null;
  return {
    title,
    description,
    type: typed.type as RequestType,
    priority: typed.priority as Priority,
    plannedAt: parseDateTimeInput(typed.plannedAt),
    plannedHours: typedHours(typed.plannedHours),
    ...(!isHandedIn(request) && { equipmentId }),
    siteId: typed.siteId,
    reportedEngineHours: typedEngineHours(typed.reportedEngineHours),
    contactName: typed.contactName.trim() || null,
    contactPhone: typed.contactPhone.trim() || null,
  };
}
export type EditBody = NonNullable<ReturnType<typeof editBody>>;

/**
 * Joins what the user typed with what a colleague has saved since the form was opened: each keeps what he alone
 * changed. Where both changed one field, the user's text stays and the field is named.
 */
export function joinTexts(opened: EditTexts, typed: EditTexts, saved: EditTexts) {
  const names = Object.keys(LABELS) as EditName[];
  const isMine = (name: EditName) => typed[name] !== opened[name];
  const texts = Object.fromEntries(names.map((name) => [name, (isMine(name) ? typed : saved)[name]]));
  const disputed = names.filter(
    (name) => isMine(name) && saved[name] !== opened[name] && saved[name] !== typed[name],
  );
  return { texts: texts as EditTexts, disputed };
}

/** What a colleague has put into a field, in words. */
export function savedText(name: EditName, request: RequestDetail): string {
  const { equipment, site } = request;
  const words: Partial<Record<EditName, string>> = {
    type: REQUEST_TYPE_LABELS[request.type],
    priority: PRIORITY_LABELS[request.priority],
    equipmentId: `${equipment.manufacturer} ${equipment.model}`,
    siteId: site.name,
  };
  return `${LABELS[name]}: ${words[name] ?? (editTexts(request)[name] || "—")}`;
}
