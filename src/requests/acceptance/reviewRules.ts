/*
 * Derives from the server's remarks what is still open, what a screen shows and in which words. A
 * remark's status follows from its answer and decision; the pending list, the check before handing
 * in again and the narrower display modes build on that status. Open visits are looked for in the
 * first review only, while the default mode goes through the older ones too. The functions keep no
 * state and leave their arguments unchanged.
 */
import { hasKept } from "@/core/taken";
import { toleranceText } from "@/model/requests/tolerances";
import { russianNumber } from "@/model/text/russianNumber";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";
import {
  type AcceptanceChange,
  type AcceptanceRemark,
  type AcceptanceReview,
  type AcceptanceReviewList,
  type AcceptanceReviewQueueItem,
  isVisitLine,
  VISIT_EVIDENCE_LABELS,
} from "./reviews";

type Answered = Pick<AcceptanceRemark, "response" | "decision">;

/** There is an answer that the line has not been returned for since. */
export function hasFreshAnswer({ response, decision }: Answered): boolean {
  if (!response) return false;
  // After REOPENED only a strictly later answer is fresh. The times are parsed because text order
  // fails with mixed precision: "10:00:00Z" sorts after "10:00:00.500Z" though it is half a second
  // earlier. An unparsable time gives NaN, and the answer then counts as not fresh.
  return decision?.status !== "REOPENED" || Date.parse(response.at) > Date.parse(decision.at);
}

export function visitRemarkStatus(remark: Answered): "CONFIRMED" | "TO_REVIEW" | "WAITING" {
  // A confirmation settles the remark whatever the answer's time, so it is tested before
  // freshness.
  if (remark.decision?.status === "CONFIRMED") return "CONFIRMED";
  return hasFreshAnswer(remark) ? "TO_REVIEW" : "WAITING";
}

/** What is still open about follow-up visits: the act can't be signed before. */
export function pendingVisitRemarks(list: AcceptanceReviewList | undefined): AcceptanceRemark[] {
  // No list and a list without reviews both end up as an empty result. A caller that must tell
  // loading from done has to test for undefined itself, as openRemarks does.
  const remarks = list?.reviews[0]?.remarks ?? [];
  return remarks.filter((remark) => isVisitLine(remark) && visitRemarkStatus(remark) !== "CONFIRMED");
}

/** The engineer has to answer before he hands the works in again. */
export function visitRemarkNeedsResponse(remark: AcceptanceRemark): boolean {
  const status = visitRemarkStatus(remark);
  // A waiting remark gives true here and a confirmed one false; only an answer under review goes
  // on to the evidence check.
  if (status !== "TO_REVIEW") return status === "WAITING";
  const { visitEvidence, response } = remark;
  // A note alone does not satisfy a request for a photo: the remark stays due although its status
  // is already TO_REVIEW.
  if (visitEvidence === "PHOTO") return !response?.photoId;
  return visitEvidence === "MEASUREMENT" && !response?.visitMeasurement;
}

/** Why returned works can't be handed in again yet. */
export function openRemarks(list: AcceptanceReviewList | undefined): string | null {
  // A list that has not loaded blocks as well; null means that nothing is due.
  if (!list) return "Замечания к выездам ещё не загрузились";
  const isOpen = pendingVisitRemarks(list).some(visitRemarkNeedsResponse);
  return isOpen ? "Ответьте на замечания к выездам — они вверху" : null;
}

/** What the accepting side says to an answer. */
export interface LineDecision {
  key: string;
  status: "CONFIRMED" | "REOPENED";
  note?: string;
}

/**
 * Searches all reviews, not just the latest, and gives undefined when the list, the review or the
 * remark is absent.
 */
export const remarkIn = (list: AcceptanceReviewList | undefined, reviewId: string, key: string) =>
  list?.reviews.find(({ id }) => id === reviewId)?.remarks.find((remark) => remark.key === key);

/** The server shows these very decisions, and did not before. */
export function showsDecisions(
  now: AcceptanceReviewList,
  before: AcceptanceReviewList | undefined,
  { reviewId, decisions }: { reviewId: string; decisions: readonly LineDecision[] },
): boolean {
  return decisions.every(({ key, ...sent }) => {
    // The time must differ from the earlier copy, or a second REOPENED with the same note would
    // pass on the strength of the first. Without an earlier copy `old` is undefined, and a
    // decision's time then differs from it.
    const [decision, old] = [now, before].map((list) => remarkIn(list, reviewId, key)?.decision);
    return !!decision && decision.at !== old?.at && hasKept(decision, sent);
  });
}

export interface ReviewMode {
  /** Before the act is issued: what is open about visits. */
  signing?: boolean;
  /** Before the works are handed in again: what the engineer has to answer. */
  resubmitting?: boolean;
  /** One answer out of the queue. */
  focus?: Pick<AcceptanceReviewQueueItem, "reviewId" | "key">;
}

interface ShownReview {
  review: AcceptanceReview;
  remarks: AcceptanceRemark[];
  /** Lines that changed without a remark. */
  changes: AcceptanceChange[];
}

/**
 * One mode applies at a time, tested in the order focus, resubmitting, signing; with none set the
 * whole history is returned.
 */
export function shownReviews(
  list: AcceptanceReviewList,
  { signing, resubmitting, focus }: ReviewMode,
): ShownReview[] {
  const [latest] = list.reviews;
  // An empty selection gives an empty array rather than a review without remarks, so the length
  // tells whether anything is left. Unremarked changes are left out in these modes.
  const ofLatest = (remarks: AcceptanceRemark[]) =>
    latest && remarks.length > 0 ? [{ review: latest, remarks, changes: [] }] : [];
  if (focus) {
    // The focus may be outdated: a remark that has since been confirmed or reopened, or that can't
    // be decided, is dropped.
    const waits = (remark: AcceptanceRemark) =>
      remark.key === focus.key && remark.canDecide && visitRemarkStatus(remark) === "TO_REVIEW";
    return ofLatest(latest?.id === focus.reviewId ? latest.remarks.filter(waits) : []);
  }
  if (resubmitting) return ofLatest(pendingVisitRemarks(list).filter(visitRemarkNeedsResponse));
  if (signing) return ofLatest(pendingVisitRemarks(list));
  return list.reviews
    .filter(({ remarks }) => remarks.length > 0)
    .map((review) => {
      // Matched by identity, since a change carries no key. With a remark on v1 and changes to v1
      // and x, only x remains.
      const remarked = new Set(review.remarks.map(({ identity }) => identity));
      const changes = review.changes.filter(({ identity }) => !remarked.has(identity));
      return { review, remarks: review.remarks, changes };
    });
}

interface ModeTexts {
  title: string;
  wait?: string;
  /** Said when nothing is left to show. */
  done?: string;
}

/**
 * Tests the modes in the same order as shownReviews, so the title fits the remarks when several
 * flags are set.
 */
export function modeTexts({ signing, resubmitting, focus }: ReviewMode): ModeTexts {
  if (focus) {
    return {
      title: "Замечания к акту",
      wait: "Загружаем ответ",
      done: "Ответ уже обработан или заявка возвращена.",
    };
  }
  const wait = "Проверяем замечания к выездам";
  if (resubmitting) {
    return { title: "Замечания перед повторной сдачей", wait, done: "Ответы на замечания к выездам готовы" };
  }
  if (signing) {
    return { title: "Проверка перед подписанием акта", wait, done: "Открытых замечаний к выездам нет" };
  }
  return { title: "Замечания к акту" };
}

const REMOVED = "строка убрана";

/** The remark, and what has become of its line. */
export function remarkLines(remark: AcceptanceRemark, signing = false): Line[] {
  const { label, note, value, current } = remark;
  // A line that still exists with an empty value reads "—", which keeps it apart from a removed
  // one.
  const now = current ? current.value || "—" : REMOVED;
  // The two signing texts cover WAITING and TO_REVIEW only, so `signing` belongs with remarks from
  // pendingVisitRemarks, which has already dropped the confirmed ones.
  return [
    { text: label, kind: "heading" },
    signing && {
      text: visitRemarkStatus(remark) === "WAITING" ? "Ждём ответ инженера" : "Ответ ждёт проверки",
      tone: "warn",
    },
    note,
    current?.value === value ? value : { text: `Было ${value || "—"} · сейчас ${now}`, tone: "warn" },
  ];
}

/** What was asked for, decided and answered. */
export function answerLines(remark: AcceptanceRemark): Line[] {
  const { decision, visitEvidence, response, requiresRemeasurement, measurement } = remark;
  const { visitMeasurement, remeasurement } = response ?? {};
  const unit = measurement?.tolerance.unit;
  // 1.5 with the unit "мм" gives "1,5 мм"; without a measurement there is no unit and the number
  // stands alone.
  const measured = (value: number) => [russianNumber(value), unit].filter(Boolean).join(" ");
  return [
    decision &&
      (decision.status === "CONFIRMED"
        ? { text: "Исправление подтверждено", tone: "safe" }
        : `Повторное замечание · ${decision.note}`),
    visitEvidence && `Запрошено · ${VISIT_EVIDENCE_LABELS[visitEvidence]}`,
    visitMeasurement && `Повторный замер · ${visitMeasurement}`,
    requiresRemeasurement &&
      measurement &&
      `Исходный замер · ${measured(measurement.value)} · допуск ${toleranceText(measurement.tolerance)}`,
    requiresRemeasurement && !remeasurement && "Запрошен повторный замер",
    remeasurement && {
      text: dots(
        "Повторный замер",
        measured(remeasurement.value),
        remeasurement.outsideTolerance && "Вне допуска",
      ),
      tone: remeasurement.outsideTolerance ? "warn" : undefined,
    },
    response && `Ответ исполнителя · ${response.note}`,
  ];
}

export const changeLine = ({ label, before, after }: AcceptanceChange): Line => ({
  text: `${label} · было ${before ?? "—"} · сейчас ${after ?? REMOVED}`,
  kind: "caption",
});

interface ActLine {
  identity: string;
  label: string;
  value: string;
}

/** How the lines of an act differ from what they were. The platform's rule: the app reads its result. */
export function acceptanceReviewChanges(
  before: readonly ActLine[],
  after: readonly ActLine[],
): AcceptanceChange[] {
  // If an identity occurs twice in one act, the later line replaces the earlier one in the map.
  const old = new Map(before.map((line) => [line.identity, line]));
  const present = new Map(after.map((line) => [line.identity, line]));
  // The set joins the identities without repeats: those of `before` in their order, then the ones
  // only `after` has.
  return [...new Set([...old.keys(), ...present.keys()])].flatMap((identity) => {
    const [was, is] = [old.get(identity), present.get(identity)];
    if (was?.value === is?.value && was?.label === is?.label) return [];
    const label = is?.label ?? was?.label ?? "";
    return [{ identity, label, before: was?.value ?? null, after: is?.value ?? null }];
  });
}
