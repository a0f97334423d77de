import type { PassPerson } from "@/company/pass/passRecords";
import { passDueDay, vehicleLine } from "@/company/pass/passRules";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { plural } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import { displayTimeZone, type Instant, toZonedInput } from "@/model/time/timeZones";

type PassFacts = Pick<RequestDetail, "status" | "plannedAt" | "site" | "passIssuedAt" | "passReceived">;

interface PassNotice {
  text: string;
  /** The pass has still to be asked for, by this user. */
  urgent: boolean;
}

const dayOf = (instant: Instant | null) => toZonedInput(instant, displayTimeZone()).slice(0, 10) || null;

/** What to do about the pass that a guarded site asks for; nothing elsewhere and after the works. */
export function passNotice(request: PassFacts, mayApply: boolean): PassNotice | null {
  const { status, plannedAt, site, passIssuedAt, passReceived } = request;
  if (!site.pass || status === "CLOSED" || status === "CANCELLED" || status === "COMPLETED_BY_ENGINEER") {
    return null;
  }
  if (passReceived) {
    const { number, validUntil, requestNumber } = passReceived;
    const origin = requestNumber ? ` (по заявке ${requestNumber})` : "";
    return {
      text: `Пропуск № ${number} до ${formatIsoDate(validUntil)}${origin} — возьмите паспорт.`,
      urgent: false,
    };
  }
  if (!mayApply) {
    const text = "Охрана пускает по пропуску — возьмите паспорт. Данные для пропуска — в «Профиле».";
    return { text, urgent: false };
  }
  if (passIssuedAt) {
    return { text: `Заявка на пропуск выгружена ${formatDateTime(passIssuedAt)}.`, urgent: false };
  }
  const { leadDays } = site.pass;
  const ahead = `за ${leadDays} ${plural(leadDays, "день", "дня", "дней")} до выезда`;
  const due = passDueDay(dayOf(plannedAt), leadDays);
  return {
    text: due
      ? `Подать до ${formatIsoDate(due).slice(0, 5)} — ${ahead}.`
      : `Подавать ${ahead} — укажите плановый срок.`,
    urgent: true,
  };
}

/** The planned day, or today when there is none or it has passed. */
export function visitDay(plannedAt: string | null, now: Instant): string {
  const today = dayOf(now) ?? "";
  const planned = dayOf(plannedAt) ?? "";
  return planned && planned > today ? planned : today;
}

/** What is known of a person that the guards will ask for. */
export function personNote({ filled, vehicle }: Pick<PassPerson, "filled" | "vehicle">): string {
  if (!filled) return "нет паспорта — пусть заполнит в «Профиле»";
  return vehicle ? vehicleLine(vehicle) : "паспорт внесён";
}
