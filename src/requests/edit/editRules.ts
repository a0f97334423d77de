/*
 * Turns a request into the form's texts and the texts back into a body for the server. editTexts
 * fills the form, the error functions judge single fields, and editBody runs them all before it
 * converts anything. keptTexts reduces either side to one string, so that useEdit can compare what
 * was typed with what the server has.
 */
import { updateRequestSchema } from "@/model/requests/requestBodies";
import type { Priority, RequestType } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { readNumber } from "@/model/text/decimals";
import { formatDateTimeInput, parseDateTimeInput } from "@/model/time/dateInput";
import { reportedHoursError } from "../reportedHoursError";

/** The fields of the form, by the names under which the server knows them. */
export type EditName =
  | "title"
  | "description"
  | "type"
  | "priority"
  | "plannedAt"
  | "plannedHours"
  | "equipmentId"
  | "siteId"
  | "reportedEngineHours"
  | "contactName"
  | "contactPhone";
/**
 * Every field is a string, ids and codes included; a missing value is an empty text.
 */
type EditTexts = Readonly<Record<EditName, string>>;

/**
 * Counted after trimming, so spaces don't help a title over it.
 */
export const TITLE_MIN = 3;

/**
 * Must stay the inverse of editBody, or an untouched form would send changes. Hours of 2.5 become
 * "2,5", and null becomes an empty text, which editBody turns into null again.
 */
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

/**
 * An empty text passes, as readNumber gives null for it and undefined only for what is not a
 * number.
 */
export function hoursError({ plannedHours }: Pick<EditTexts, "plannedHours">): string | undefined {
  return readNumber(plannedHours) === undefined ? "Часы — числом, например 2,5" : undefined;
}

/**
 * A blank text passes and means no planned time. "31.02.2027" is refused because it can't be
 * parsed.
 */
export function dateError({ plannedAt }: Pick<EditTexts, "plannedAt">): string | undefined {
  return plannedAt.trim() && !parseDateTimeInput(plannedAt)
    ? "Формат: 31.12.2027 или 31.12.2027 10:00"
    : undefined;
}

/** Work that has been handed in was done on this machine. */
export const isHandedIn = ({ status }: Pick<RequestDetail, "status">) => status === "COMPLETED_BY_ENGINEER";

/** What is sent; nothing while a text can't be. */
export function editBody(typed: EditTexts, request: Pick<RequestDetail, "status">) {
  // For handed-in work equipmentId is left out of the body altogether, so the form can't move
  // finished work to another machine.
  const { title, description, equipmentId } = typed;
  if (title.trim().length < TITLE_MIN || !description.trim()) return null;
  if (dateError(typed) || hoursError(typed) || reportedHoursError(typed)) return null;
  return {
    title,
    description,
    type: typed.type as RequestType,
    priority: typed.priority as Priority,
    plannedAt: parseDateTimeInput(typed.plannedAt),
    plannedHours: readNumber(typed.plannedHours),
    ...(!isHandedIn(request) && { equipmentId }),
    siteId: typed.siteId,
    reportedEngineHours: readNumber(typed.reportedEngineHours),
    contactName: typed.contactName.trim() || null,
    contactPhone: typed.contactPhone.trim() || null,
  };
}
/**
 * Derived from editBody, so a field added there reaches the type of what is sent by itself.
 */
export type EditBody = NonNullable<ReturnType<typeof editBody>>;

/** The texts as the server keeps them: it puts phone numbers and hours into shape. */
export function keptTexts(typed: EditTexts, request: Pick<RequestDetail, "status">): string {
  // The fallback for texts that make no valid body: they are then compared as typed, apart from
  // the spaces around them.
  const trimmed = Object.fromEntries(Object.entries(typed).map(([name, text]) => [name, text.trim()]));
  return JSON.stringify(updateRequestSchema.safeParse(editBody(typed, request)).data ?? trimmed);
}
