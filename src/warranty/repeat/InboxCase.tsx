/*
 * Draws one warranty case for the service and decides which steps it offers now. Materials,
 * conclusion, work plan and the answer forms all work on the same query source, and the paths they
 * get lie under the same case. The answer buttons and the two forms take turns through `open`.
 */
import { useState } from "react";
import { at } from "@/core/at";
import type { WarrantyInboxItem } from "@/model/warranty/repeatRecords";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { MaterialsRequestForm, TakeForm } from "./AnswerForms";
import { inboxCase } from "./caseQueries";
import { responseLines } from "./caseTexts";
import { WarrantyConclusion } from "./WarrantyConclusion";
import { WarrantyMaterials } from "./WarrantyMaterials";
import { WarrantyWorkPlan } from "./WarrantyWorkPlan";

/** One case, from the service's first answer to the last work done. */
export function InboxCase({ item, onlyOverdue }: { item: WarrantyInboxItem; onlyOverdue: boolean }) {
  const { id, number, title, response, conclusion, conclusionHistory, materials, workPlan } = item;
  // One value for both forms, so they can't be open together. Null brings the buttons back.
  const [open, setOpen] = useState<"take" | "materials" | null>(null);
  const source = inboxCase(id, onlyOverdue);
  const path = at("requests", "warranty-inbox", id);
  // True with no conclusion yet, or with one that is a QUESTION. After any other conclusion the
  // buttons and forms are gone, even if `open` is still set.
  const isReviewable = !conclusion || conclusion.status === "QUESTION";
  // Common to both forms. `close` serves the cancel button and also runs after an answer is sent,
  // as `useAnswer` passes it on as `done`.
  const form = { path: path + at("response"), source, close: () => setOpen(null) };
  // The parts depend on each other in order: `canSend` waits for a response, and the work plan for
  // an ACCEPTED conclusion that names covered work. An accepted conclusion without any shows no
  // plan.
  return (
    <Section title={`${number} · ${title}`}>
      <Lines of={responseLines(item, item.deadline)} />
      <WarrantyMaterials
        id={id}
        source={source}
        files={materials}
        required={response?.requiredMaterials}
        reviewable={isReviewable}
      />
      <WarrantyConclusion
        path={path + at("conclusion")}
        source={source}
        item={conclusion}
        history={conclusionHistory}
        canSend={!!response}
      />
      {conclusion?.status === "ACCEPTED" && conclusion.coveredWork !== "" && (
        <WarrantyWorkPlan
          path={path + at("work-plan")}
          source={source}
          plan={workPlan}
          coveredWork={conclusion.coveredWork}
        />
      )}
      {isReviewable && !open && (
        <>
          <PrimaryButton title="Принять и указать срок" onPress={() => setOpen("take")} />
          <PrimaryButton secondary title="Запросить материалы" onPress={() => setOpen("materials")} />
        </>
      )}
      {isReviewable && open === "take" && <TakeForm dueOn={response?.dueOn ?? null} {...form} />}
      {isReviewable && open === "materials" && <MaterialsRequestForm {...form} />}
    </Section>
  );
}
