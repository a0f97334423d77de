/*
 * Turns an engineer's counts into labelled Russian texts ready to show. The month and correction
 * figures are built as lists in which a figure that does not apply is false, and one shared filter
 * drops those before the list is returned. The functions keep no state and read no clock: the
 * caller passes the date in.
 */
import { REQUEST_TYPE_LABELS, REQUEST_TYPES } from "@/model/requests/requestCodes";
import { ABSENCE_KIND_LABELS, ABSENCE_KINDS } from "@/model/staff/absenceKinds";
import { withComma } from "@/model/text/decimals";
import { plural } from "@/model/text/texts";
import type { ActCorrections, EngineerMonthRow } from "./workRecords";

interface Figure {
  label: string;
  value: string;
}
type MaybeFigure = Figure | false;

/**
 * The comparison with false also narrows the type, so the callers can return Figure[] without a
 * cast.
 */
const shown = (figures: MaybeFigure[]) => figures.filter((figure) => figure !== false);
/**
 * The whole must be above 0, which the callers check first: 0 / 0 would print as "NaN %".
 */
const share = (part: number, whole: number) => `${Math.round((part / whole) * 100)} %`;

/** The month that began so many months before the phone's own, as YYYY-MM. */
export function monthBack(now: Date, offset: number): string {
  // Date carries a negative month into the year before: January 2027 with offset 1 is month -1, so
  // 1 December 2026. Day 1 exists in each month, so nothing spills over.
  const first = new Date(now.getFullYear(), now.getMonth() - offset, 1);
  return `${first.getFullYear()}-${String(first.getMonth() + 1).padStart(2, "0")}`;
}

export function monthFigures(row: EngineerMonthRow, ranked: number): Figure[] {
  const { place, closed, byType, hours, tripDays, machines, absence, corrected, withDeadline, onTime } = row;
  // Types and absences that are missing or 0 drop out, while the plain totals stay even at 0.
  return shown([
    place !== null && { label: "Место среди инженеров", value: `${place} из ${ranked}` },
    { label: "Закрыто заявок", value: String(closed) },
    ...REQUEST_TYPES.map(
      (type): MaybeFigure =>
        !!byType[type] && { label: REQUEST_TYPE_LABELS[type], value: String(byType[type]) },
    ),
    { label: "Нормо-часы в актах", value: `${withComma(hours)} ч` },
    { label: "Дней в командировке", value: String(tripDays) },
    { label: "Машин отремонтировано", value: String(machines) },
    ...ABSENCE_KINDS.map(
      (kind): MaybeFigure =>
        !!absence[kind] && { label: ABSENCE_KIND_LABELS[kind], value: `${absence[kind]} дн.` },
    ),
    closed > 0 && { label: "Актов без правок", value: share(closed - corrected, closed) },
    withDeadline > 0 && { label: "Сдано в срок", value: share(onTime, withDeadline) },
  ]);
}

export function correctionFigures(work: ActCorrections): Figure[] {
  const { closed, hours, withNorm, normHours, normFactHours, corrected } = work;
  return shown([
    { label: "Закрыто заявок", value: String(closed) },
    { label: "Нормо-часы в актах", value: `${withComma(hours)} ч` },
    withNorm > 0 && {
      label: `С типовыми работами (${withNorm})`,
      value: `норматив ${withComma(normHours)} ч · в актах ${withComma(normFactHours)} ч`,
    },
    { label: "Акты поправил диспетчер", value: `${corrected} из ${closed}` },
  ]);
}

export function correctedText({ correctedHours, correctedParts, correctedReport }: ActCorrections): string {
  const parts = [
    correctedHours > 0 && `нормо-часы — ${correctedHours}`,
    correctedParts > 0 && `запчасти — ${correctedParts}`,
    correctedReport > 0 && `отчёт — ${correctedReport}`,
  ].filter(Boolean);
  // Three zeros leave an empty string, which falls back to prices. They look the same when nothing
  // was corrected, so the text suits work whose corrected count is above 0.
  return parts.join(", ") || "только цены";
}

/**
 * The count picks the noun's form and is not printed itself: 21 gives "Заявка".
 */
export const closingNote = ({ closed }: ActCorrections) =>
  `${plural(closed, "Заявка", "Заявки", "Заявок")} — где вы исполнитель, закрытые за период. Цены здесь не показываются.`;
