/*
 * Follows what the supplier promised for a discrepancy until it is closed. resolutionSteps decides
 * which moves the viewer has: to remind, to report or to confirm. All three go through one change;
 * a reminder and a confirmation are sent at a tap, while a report first opens a form for its note.
 */
import { useState } from "react";
import type { SupplierPromiseAction } from "@/model/parts/quoteBodies";
import type { DiscrepancyResolution } from "@/model/parts/quoteRecords";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { promiseLines, reportBody, resolutionSteps } from "./resolutionRules";
import { type ResolutionPlace, useResolutionChange } from "./useResolutionChange";

interface Props {
  place: ResolutionPlace;
  resolution: DiscrepancyResolution;
  editable: boolean;
}

/** What the supplier has promised: the buyer reminds him, he reports that it is done, and the buyer confirms it. */
export function PromiseSteps({ place, resolution, editable }: Props) {
  const [isReporting, setReporting] = useState(false);
  const steps = resolutionSteps(resolution, { seller: place.seller, editable });
  const follow = useResolutionChange<SupplierPromiseAction>(place, {
    method: "POST",
    step: "promise",
    // Names the fields by which each step can be recognised in the resolution afterwards: a report
    // leaves its note, a confirmation the status CLOSED, and a reminder turns canRemind off.
    leaves: (step) => {
      if (step.action === "REPORT") return { fulfillmentNote: step.note };
      return step.action === "CONFIRM" ? { promiseStatus: "CLOSED" } : { canRemind: false };
    },
    done: () => setReporting(false),
  });
  // The flag alone is not enough: when new data takes the right to report away, the form goes too,
  // even if the flag is still set.
  const isOpen = steps.mayReport && isReporting;
  // Both buttons share the same change, so they turn busy together and a second step is not
  // started beside a running one.
  const button = (title: string, action: "REMIND" | "CONFIRM") => (
    <PrimaryButton secondary title={title} busy={follow.busy} onPress={() => follow.run({ action })} />
  );
  // Any outcome other than REFUND is worded as a replacement sent. The refusal stands below the
  // buttons only while the form, which gets the same change, is closed.
  return (
    <>
      <Lines of={promiseLines(resolution)} />
      <SideBySide buttons>
        {steps.mayRemind && button("Напомнить поставщику", "REMIND")}
        {steps.mayConfirm && button("Подтвердить выполнение", "CONFIRM")}
        {steps.mayReport && !isOpen && (
          <PrimaryButton
            secondary
            title={resolution.outcome === "REFUND" ? "Отметить возврат денег" : "Отметить отправку замены"}
            busy={follow.busy}
            onPress={() => setReporting(true)}
          />
        )}
      </SideBySide>
      {isOpen ? <ReportForm change={follow} close={() => setReporting(false)} /> : <Failure of={[follow]} />}
    </>
  );
}

function ReportForm({ change, close }: { change: Change<SupplierPromiseAction>; close(): void }) {
  // The note lives inside this component, so cancelling drops it and the next opening starts
  // empty.
  const form = useForm({ note: "" });
  return (
    <Form
      of={form}
      body={reportBody}
      lacks={({ note }) => [tooShort(note, 3, "подтверждение выполнения")]}
      change={change}
      save="Сохранить"
      cancel={close}
    >
      <FormField of={form} name="note" label="Подтверждение выполнения" multiline maxLength={500} />
    </Form>
  );
}
