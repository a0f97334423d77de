/*
 * Turns a follow-up visit and the handover it may carry into rows of text, with no state of its
 * own. Facts that are absent leave a falsy entry in a list or drop out of a joined text, so
 * callers can write every row in order without branching. The last function builds the handover
 * rows again merely to learn whether any of them holds something.
 */
import type { Href } from "expo-router";
import { VISIT_CHECK_LABELS, VISIT_REPLY_LABELS } from "@/model/requests/followUpRules";
import type { FollowUpVisit, FollowUpWindow } from "@/model/requests/followUpVisits";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { confirmBy } from "./confirmBy";

/**
 * A missing bound drops out together with the dash: with only `startsAt` the text is that one
 * time, and with neither it is empty.
 */
export const windowText = ({ startsAt, endsAt }: Partial<FollowUpWindow>) =>
  [startsAt, endsAt].flatMap((time) => (time ? [formatDateTime(time)] : [])).join(" — ");

/** What a visit is, when it is, and what has become of it. `to`: where its first line leads. */
export function visitLines(visit: FollowUpVisit, now: Date, to?: Href): Line[] {
  const { number, purpose, engineer, replyDueAt, reply, report, cancelledAt, changes = [] } = visit;
  // A report or a cancellation closes the visit. The request to confirm shows only while it is
  // open, has no reply yet and has a due time.
  const isOpen = !report && !cancelledAt;
  return [
    { text: dots(number, purpose), to },
    { text: dots(windowText(visit), engineer), kind: "caption" },
    isOpen && !reply && replyDueAt && confirmBy(replyDueAt, now),
    report && `Отчёт · ${report}`,
    !!cancelledAt && "Выезд отменён",
    ...changes.map((change) => ({
      text: dots(
        change.action === "MOVE" ? "Прежнее окно" : "Отменённое окно",
        windowText(change),
        change.engineer,
        change.reason,
        change.reply && VISIT_REPLY_LABELS[change.reply.action],
        change.reply?.reason,
      ),
      kind: "caption" as const,
    })),
  ];
}

/** Where the engineer's answer stands, while one counts. */
export function replyLine({ report, cancelledAt, reply }: FollowUpVisit): Line {
  // `undefined` and `null` differ here: without a `reply` field there is no line at all, while a
  // null reply counts as still awaited and gives the pending line below.
  if (report || cancelledAt || reply === undefined) return null;
  if (!reply) return { text: VISIT_REPLY_LABELS.PENDING, tone: "warn" };
  if (reply.action === "CONFIRMED") return { text: VISIT_REPLY_LABELS.CONFIRMED, tone: "safe" };
  // Every action other than CONFIRMED ends up here and is shown as an obstacle, so a new kind of
  // reply would need its own branch above.
  return { text: dots("Препятствие к выезду", reply.reason), tone: "crit" };
}

type Handover = NonNullable<FollowUpVisit["handover"]>;

/** The words of a handover, which stand above its photos. */
export const handoverLines = ({ previousReport, note }: Handover): Line[] => [
  previousReport && dots(previousReport.purpose, previousReport.report),
  note && `Проверить на месте · ${note}`,
];

/**
 * Each carried check gives two neighbouring rows, the check and then its earlier report, so two
 * checks make four rows. Without checks the list is empty.
 */
export const carriedLines = ({ carriedChecks = [] }: Handover): Line[] =>
  carriedChecks.flatMap(({ label, reason, report }): Line[] => [
    `Перенесено · ${dots(label, reason)}`,
    { text: `Прошлый отчёт · ${report}`, kind: "caption" },
  ]);

/** The items of the checklist, each with its result once the visit is reported. */
export function checkEntries({ checklist = [], checkResults = [] }: Handover) {
  return checklist.map(({ label, kind }, index) => {
    // Results are matched to checklist items by position alone, so both arrays must keep the same
    // order. Before the report there is no result, and the second row and the photo stay absent.
    const result = checkResults[index];
    // Without a result this also picks the failure wording, but the guard on `result` below keeps
    // it from being shown.
    const outcome = result?.status === "DONE" ? "Результат" : "Не удалось проверить";
    const lines: Line[] = [
      { text: dots(label, VISIT_CHECK_LABELS[kind]), kind: "caption" },
      result && dots(outcome, result.note, result.measurement),
    ];
    return { place: index, label, lines, photoId: result?.photoId };
  });
}

export const plannedPartLines = ({ plannedParts = [] }: FollowUpVisit): Line[] =>
  plannedParts.map(({ name, quantity, unit, warehouse, lot }) =>
    dots(name, `${formatNumber(quantity)} ${unit}`, warehouse, lot),
  );

/** The handed photos go by their captions, or by their places. */
export const photoName = (caption: string | undefined, index: number) => caption || `Фото работ ${index + 1}`;

export function hasMaterials({ handover, plannedParts = [] }: FollowUpVisit): boolean {
  if (plannedParts.length > 0) return true;
  if (!handover) return false;
  const { photos, checklist = [] } = handover;
  // `handoverLines` returns two entries even when both are blank, so the length says nothing. Only
  // a truthy entry counts as material.
  const lines = [...handoverLines(handover), ...carriedLines(handover)];
  return photos.length + checklist.length > 0 || lines.some(Boolean);
}
