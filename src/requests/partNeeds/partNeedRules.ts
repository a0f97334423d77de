import type { SessionUser } from "@/model/account/sessionUser";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { readNumber } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { waitingState } from "@/sync/queueTexts";
import type { Line } from "@/ui/Lines";
import type { OwnStep } from "../steps/ownItems";
import { type PartNeed, type PartNeedInput, type PartNeedLine, partNeedSchema } from "./partNeedRecords";
import { PART_NEED_STATUS_LABELS } from "./partNeedStatuses";

/** The statuses of a request in which parts may be asked for. */
export const PART_NEED_REQUEST_STATUSES: readonly RequestStatus[] = ["ASSIGNED", "IN_PROGRESS", "ON_OBJECT"];

export function canAskParts(
  { contractor, status, assignedTo }: Pick<RequestDetail, "contractor" | "status" | "assignedTo">,
  user: Pick<SessionUser, "id" | "role"> | null | undefined,
): boolean {
  if (!user || contractor || !PART_NEED_REQUEST_STATUSES.includes(status)) return false;
  return user.role === "OWNER" || assignedTo?.id === user.id;
}

/** A line of the form, as typed. */
export interface PartNeedRow {
  name: string;
  article: string;
  quantity: string;
  unit: string;
}

export const emptyPartNeedRow = (): PartNeedRow => ({ name: "", article: "", quantity: "1", unit: "шт" });

/** What the form sends, or what is wrong with it. Rows without a name and an article are left out. */
export function buildPartNeedBody(
  rows: readonly PartNeedRow[],
  comment: string,
): { body: PartNeedInput; error?: undefined } | { error: string } {
  const filled = rows.filter(({ name, article }) => name.trim() || article.trim());
  const lines = filled.map((row) => ({
    ...row,
    quantity: readNumber(row.quantity, { empty: 0 }),
  }));
  const { data, error } = partNeedSchema.safeParse({ comment, lines });
  if (data) return { body: data };
  const { path = [], message = "" } = error?.issues[0] ?? {};
  const wrong = filled[Number(path[1])];
  if (!message || !wrong) return { error: message || "Проверьте позиции" };
  return { error: `Позиция ${rows.indexOf(wrong) + 1}: ${message[0]?.toLowerCase()}${message.slice(1)}` };
}

/** Whoever works alone decides himself: no text sends him to a dispatcher. */
export const decidesAlone = (user: Pick<SessionUser, "role"> | null | undefined) => user?.role === "OWNER";

export function partNeedStatusText({ status, decisionComment }: PartNeed, isAlone = false): string {
  const label = isAlone && status === "PENDING" ? "Ждёт решения" : PART_NEED_STATUS_LABELS[status];
  return status === "REJECTED" && decisionComment ? `${label}: ${decisionComment}` : label;
}

const TONES = { PENDING: "warn", REJECTED: "crit", QUOTED: undefined, ISSUED: undefined } as const;

/** "Фильтр · 207-60 — 2 шт" */
export const neededText = ({
  name,
  article,
  quantity,
  unit,
}: Pick<PartNeedLine, "name" | "article" | "quantity"> & { unit: string }): string =>
  `${dots(name, article)} — ${formatNumber(quantity)} ${unit}`;

/** What was asked for, and what has become of it. */
export function partNeedTexts(need: PartNeed, isAlone: boolean): { what: Line[]; state: Line } {
  const { lines, comment, status, quote, createdBy, createdAt } = need;
  return {
    what: [...lines.map(neededText), comment && { text: comment, kind: "secondary" }],
    state: {
      text: dots(
        partNeedStatusText(need, isAlone),
        quote?.number,
        `${createdBy.fullName}, ${formatDateTime(createdAt)}`,
      ),
      kind: "caption",
      tone: TONES[status],
    },
  };
}

/** The user's own requests for parts that are still on the phone, as one line for each thing that they wait for. */
export function queuedNeeds(steps: readonly OwnStep[], isAlone: boolean): Line[] {
  const texts = steps
    .filter(({ code, status }) => code === "PART_NEED" && status !== "failed")
    .map(({ waitsFor }) =>
      waitsFor === "network" ? "ждёт связи — уйдёт сам" : `— ${waitingState(waitsFor)}`,
    );
  return [...new Set(texts)].map((text) => ({
    text: `Запрос ${isAlone ? "запчастей" : "диспетчеру"} ${text}`,
    kind: "caption",
    tone: "warn",
  }));
}

/** The lines that a price request takes over. */
export function partNeedQuoteLines({ lines }: Pick<PartNeed, "lines">) {
  return lines.map(({ article, name, unit, quantity }) => ({ article: article ?? "", name, unit, quantity }));
}

// The platform's server applies the rest; the app shows none of it.

function lineText({ name, article, quantity, unit }: PartNeedLine): string {
  return `${article ? `${name} ${article}` : name} — ${quantity} ${unit}`;
}

/** A need in one text. */
export function partNeedLinesText(lines: readonly PartNeedLine[], shown = 3): string {
  const items = lines.slice(0, shown).map(lineText);
  if (lines.length > items.length) items.push(`и ещё ${lines.length - items.length}`);
  return items.join("; ");
}

export function partNeedText(need: PartNeed, requestNumber: string): { title: string; body: string } {
  const { lines, status, comment, createdBy, decisionComment } = need;
  const list = partNeedLinesText(lines, 5);
  const about = `Запчасти по ${requestNumber}`;
  switch (status) {
    case "PENDING":
      return {
        title: `Инженер просит запчасти: ${requestNumber} · ${lines.length} поз.`,
        body: `${createdBy.fullName}: ${list}${comment ? `. ${comment}` : ""}`,
      };
    case "QUOTED":
      return { title: `${about}: запрошены цены у поставщиков`, body: list };
    case "ISSUED":
      return { title: `${about}: выданы или заказаны`, body: list };
    default:
      return { title: `${about}: отказ — ${decisionComment ?? ""}`, body: list };
  }
}
