/*
 * Turns register records into what the screens show and send. The package rule sorts documents by
 * their handoff state for the buttons, while the others make lines of text for a document or for
 * two versions of an act.
 */
import { DOCUMENT_HANDOFF_LABELS, needsDocumentHandoff } from "@/model/finance/dealRegister";
import { formatRub } from "@/model/money/roubles";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";
import type { DealDocument, DealRegisterItem } from "./registerRecords";

/** What can be done with the documents of the chosen requests. */
export function packageOf(chosen: readonly DealRegisterItem[]) {
  // A document without a version has no file to hand over and is dropped here, before any sorting.
  // The request's id joins each key, which is unique only within its request.
  const all = chosen.flatMap(({ id: requestId, documents }) =>
    documents.flatMap(({ key, version, handoff, handedAt }) =>
      version === null ? [] : [{ document: { requestId, key, version }, handoff, handedAt }],
    ),
  );
  // The lists may overlap: a changed document is both to hand over and a correction. Only those to
  // accept carry the time of their handoff.
  return {
    toHandOver: all.filter(({ handoff }) => needsDocumentHandoff(handoff)).map(({ document }) => document),
    corrections: all
      .filter(({ handoff }) => handoff === "CHANGED" || handoff === "RETURNED")
      .map(({ document }) => document),
    toAccept: all.flatMap(({ document, handoff, handedAt }) =>
      handoff === "HANDED" && handedAt ? [{ ...document, handedAt }] : [],
    ),
  };
}

/** An act that has changed since accounting got it. */
export const isChangedAct = ({ type, handoff }: DealDocument): boolean =>
  type === "ACT" && handoff === "CHANGED";

export const documentLines = (document: DealDocument): Line[] => [
  document.handoff && {
    text: DOCUMENT_HANDOFF_LABELS[document.handoff],
    kind: "secondary",
    tone: document.handoff === "CHANGED" ? "warn" : undefined,
  },
  isChangedAct(document) &&
    !document.actComparison && { text: "Переданная версия для сравнения недоступна", kind: "caption" },
  document.reviewNote && { text: document.reviewNote, kind: "caption" },
];

export function comparisonLines({
  previous,
  current,
  lines,
}: NonNullable<DealDocument["actComparison"]>): Line[] {
  // The sign is written apart from the amount, hence Math.abs: from 100 to 80 the difference is
  // −20 and the minus appears once.
  const difference = current.total - previous.total;
  return [
    `${formatRub(previous.total)} → ${formatRub(current.total)}`,
    dots("Разница", `${difference < 0 ? "−" : "+"}${formatRub(Math.abs(difference))}`),
    ...lines.map(
      ({ label, before, after }): Line => ({
        text: dots(label, `${formatRub(before)} → ${formatRub(after)}`),
        kind: "caption",
      }),
    ),
  ];
}
