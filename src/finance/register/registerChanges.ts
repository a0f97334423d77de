/*
 * Sends the two changes of the register, handing documents over and reviewing them, through the
 * shared change hook. Each one posts the documents with the month and branch of the current place,
 * and can also tell from the register itself whether the documents have already reached the wanted
 * state. Both name the register's queries for refreshing.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, taken } from "@/core/taken";
import type { DocumentHandoffInput, DocumentReviewInput } from "@/model/finance/dealRegister";
import { useChange } from "@/ui/useChange";
import {
  type DealDocument,
  type DealRegisterPage,
  dealRegister,
  type RegisterPlace,
} from "./registerRecords";

/**
 * The first part of every register key, so as a query prefix it covers all months, branches and
 * pages.
 */
const REFRESH = [["deal-register"]];

type Documents = DocumentHandoffInput["documents"];

/** Whether these documents have all reached a state. */
const haveReached = (page: DealRegisterPage, documents: Documents, state: Partial<DealDocument>) =>
  documents.every(({ requestId, key }) =>
    page.items.some(
      ({ id, documents: all }) =>
        id === requestId && all.some((one) => one.key === key && hasKept(one, state)),
    ),
  );

/**
 * The page is dropped, as it only concerns the list; an empty branch is left out, not sent as a
 * blank.
 */
const scopeOf = ({ month, branch }: RegisterPlace) => ({ month, ...(branch && { branch }) });

interface Handoff {
  documents: Documents;
  /** They have been corrected since accounting got them. */
  isAgain: boolean;
}

/** Marks documents as handed to accounting; `marked` hears how many. */
export function useHandoff(place: RegisterPlace, marked: (count: number) => void) {
  return useChange({
    ask: ({ documents, isAgain }: Handoff) => ({
      ...(isAgain
        ? { title: "Повторная передача", text: "Отметить передачу исправлений?" }
        : { title: "Передача в бухгалтерию", text: `Отметить ${documents.length} документов?` }),
      yes: "Отметить",
    }),
    send: ({ documents }) =>
      api<{ marked: number }>(at("deal-register", "handoff"), {
        method: "POST",
        body: { ...scopeOf(place), documents } satisfies DocumentHandoffInput,
      }),
    // The register has no count to give back, so the number of documents sent stands in for it
    // once all of them are found as handed over on this page.
    taken: ({ documents }) =>
      taken(dealRegister(place), (now) =>
        haveReached(now, documents, { handoff: "HANDED" }) ? { marked: documents.length } : undefined,
      ),
    refresh: REFRESH,
    refused: "here",
    done: (answer) => marked(answer.marked),
  });
}

type Review = Pick<DocumentReviewInput, "decision" | "documents" | "note">;

/** Accounting accepts what it was given, or returns it. */
export function useReview(place: RegisterPlace, done?: () => void) {
  return useChange({
    send: (review: Review) =>
      api<unknown>(at("deal-register", "review"), {
        method: "POST",
        body: { ...scopeOf(place), ...review } satisfies DocumentReviewInput,
      }),
    // The note is compared along with the decision, so that a return with another remark doesn't
    // pass for this one.
    taken: ({ documents, decision, note }) =>
      taken(dealRegister(place), (now): unknown =>
        haveReached(now, documents, { handoff: decision, reviewNote: note }) ? now : undefined,
      ),
    refresh: REFRESH,
    refused: "here",
    done,
  });
}
