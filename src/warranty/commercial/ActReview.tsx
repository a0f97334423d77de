/*
 * Shows how a commercial act compares with the claim and takes the confirmation that the two were
 * compared. ActReview decides from the data what is shown; ReviewForm sends the note with the
 * reconciliation's version and recognises the saved review in the commercialWarranty query.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import type { CommercialActReviewInput } from "@/model/warranty/commercialBodies";
import type { CommercialWarrantyData } from "@/model/warranty/commercialRecords";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { reconciliationLines, reviewLine } from "./commercialRules";
import { commercialWarranty } from "./queries";

interface Props {
  id: string;
  data: CommercialWarrantyData;
  writable: boolean;
}

/** How the commercial act stands against the sent claim, and the service's word that it has compared them. */
export function ActReview({ id, data: { reconciliation, actReview }, writable }: Props) {
  // A past review alone still renders, as a line without a title; only when both are missing is
  // there nothing.
  if (!reconciliation && !actReview) return null;
  return (
    <Section
      title={reconciliation ? "Сверьте коммерческий акт перед расчётами" : undefined}
      awaits={!!reconciliation && writable}
    >
      <Lines of={reconciliation ? reconciliationLines(reconciliation, !!actReview) : []} />
      <Lines of={[actReview && { text: reviewLine(actReview), kind: "secondary" }]} />
      {reconciliation && writable && <ReviewForm id={id} version={reconciliation.version} />}
    </Section>
  );
}

/**
 * version comes from the reconciliation on screen, so the confirmation names the state that was
 * compared.
 */
function ReviewForm({ id, version }: { id: string; version: string }) {
  const form = useForm({ note: "" });
  const confirm = useChange<CommercialActReviewInput>({
    send: (body) => api(at("requests", id, "commercial-warranty", "act-review"), { method: "POST", body }),
    // The review counts as saved when its time differs from the one before the press and its note
    // equals the trimmed input. The time tells it from an older review with the same note.
    taken: ({ note = "" }) =>
      taken(commercialWarranty(id), ({ actReview: now }, before) =>
        now && now.at !== before?.actReview?.at && now.note === note.trim() ? now : undefined,
      ),
    refused: "here",
    done: () => form.fill({ note: "" }),
  });
  return (
    <>
      <FormField
        of={form}
        name="note"
        label="Комментарий к сверке"
        multiline
        numberOfLines={3}
        maxLength={1500}
      />
      <Failure of={[confirm]} />
      <PrimaryButton
        title="Подтвердить сверку"
        busy={confirm.busy}
        onPress={() => confirm.run({ version, note: form.get().note })}
      />
    </>
  );
}
