/*
 * Lets the customer approve an estimate, ask for a new version or reject it. The section rules say
 * which of these are offered; each answer is a POST that also knows how to recognise its own
 * result in the request's list of estimates. The open states and the reason being typed come from
 * the parent through `forms`, while the remarks have a form made here. After an answer the
 * agreements and requests are refreshed, as both depend on it.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { formatRub } from "@/model/money/roubles";
import { ChangeButton } from "@/ui/ChangeButton";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import type { Estimate, EstimateRefresh } from "../estimateRecords";
import { requestEstimates } from "../queries";
import type { EstimateProps, SectionForms } from "./EstimateEntry";
import { decisionsOn, refreshBody, refreshForm, refreshLacks } from "./sectionRules";

/** A decision also changes what is left of the agreement's budget, and what the request waits for. */
const TOUCHED = [["agreements"], ["requests"]];

/** The estimate shows a decision that it did not show at the press. */
const decided = (requestId: string, id: string, is: (estimate: Estimate) => boolean) =>
  taken(requestEstimates(requestId), (now, before) => {
    // The id is compared too, because another estimate in the list may well have the same status.
    const isDecided = (estimate: Estimate) => estimate.id === id && is(estimate);
    // If the list already showed the decision before the press, finding it now proves nothing
    // about this press, so the result is undefined. Otherwise the estimate itself is returned, not
    // a flag, and the message after approval can read its total.
    return before?.some(isDecided) ? undefined : now.find(isDecided);
  });

/** How the customer answers an estimate. */
export function Decision({ requestId, estimate, access, limit, forms }: EstimateProps) {
  // Null means that there is nothing for this reader to answer. Approval has separate outcomes for
  // one's own power and for a sum above the limit, and the latter shows a warning in place of the
  // button.
  const decisions = decisionsOn(estimate, access, limit);
  const { id, option } = estimate;
  const { refresh, rejection, reason: reasonForm } = forms;
  // Its form is gone once the record shows the rejection, and the reason must not wait there for the next estimate.
  const reject = useChange<string, unknown>({
    // The change receives the bare reason, and the body is put together here.
    send: (reason) => api(at("estimates", id, "reject"), { method: "POST", body: { reason } }),
    // The status alone would not do: the stored reason must equal the sent one. That works because
    // the form trims the reason before handing it over.
    taken: (reason) =>
      decided(requestId, id, ({ status, rejectReason }) => status === "REJECTED" && rejectReason === reason),
    refresh: TOUCHED,
    // Also empties the shared reason, which lives outside this component and would otherwise
    // outlast the rejection.
    done: () => {
      rejection.closeOne(id);
      reasonForm.fill({ reason: "" });
    },
  });
  // Comes after the hooks on purpose: React needs them called in the same order on every render,
  // even when nothing is shown.
  if (!decisions) return null;
  return (
    <>
      {decisions.approval === "OWN" && (
        <ChangeButton
          title="Согласовать"
          // Remarks or reasons that are being typed have a main button of their own.
          secondary={refresh.isOpen(id) || rejection.isOpen(id)}
          send={() => api<Estimate>(at("estimates", id, "approve"), { method: "POST", body: {} })}
          taken={() => decided(requestId, id, ({ status }) => status === "APPROVED")}
          refresh={TOUCHED}
          done={({ total }) =>
            void tell("Согласовано", `Смета на ${formatRub(total)} — подрядчик получит уведомление`)
          }
        />
      )}
      {decisions.approval === "ABOVE_LIMIT" && (
        <Lines of={[{ text: "Дороже лимита — согласует руководитель или администратор", tone: "warn" }]} />
      )}
      {decisions.mayAskAnew &&
        (refresh.isOpen(id) ? (
          <AskAnew requestId={requestId} estimate={estimate} close={() => refresh.closeOne(id)} />
        ) : (
          <PrimaryButton
            secondary
            title={option ? "Запросить правку варианта" : "Запросить новую смету"}
            onPress={() => refresh.toggle(id)}
          />
        ))}
      {rejection.isOpen(id) ? (
        <Reject forms={forms} change={reject} />
      ) : (
        <PrimaryButton secondary title="Отклонить" onPress={() => rejection.toggle(id)} />
      )}
    </>
  );
}

interface AskProps {
  requestId: string;
  estimate: Estimate;
  /**
   * Called on cancel and once the request has gone through.
   */
  close(): void;
}

/** Sends the estimate back with notes, in general and to its lines. */
function AskAnew({ requestId, estimate, close }: AskProps) {
  // Filled from the estimate, as there is one field for the general note and one for each line.
  // The line fields are named by index: the first is "0", though its label begins with "1.".
  const form = useForm(refreshForm(estimate));
  // The record stores the note under another name than the body sends it, so `taken` renames it
  // before comparing. Missing line notes count as an empty list there, and a request date must be
  // present as well.
  const ask = useChange<EstimateRefresh, unknown>({
    send: (body) => api(at("estimates", estimate.id, "request-refresh"), { method: "POST", body }),
    taken: (body) =>
      decided(
        requestId,
        estimate.id,
        ({ refreshRequestedAt, refreshRequestNote: note, refreshLineNotes }) =>
          !!refreshRequestedAt && hasKept({ note, lineNotes: refreshLineNotes ?? [] }, body),
      ),
    refresh: TOUCHED,
    done: close,
  });
  // Typed text reaches the server through `refreshBody`, which also gets the estimate, because the
  // index names mean something just together with its lines.
  return (
    <Form
      of={form}
      body={(typed) => refreshBody(typed, estimate)}
      change={ask}
      lacks={(typed) => refreshLacks(typed, estimate)}
      save="Отправить запрос на правку"
      cancel={close}
    >
      <FormField of={form} name="note" label="Общее замечание" multiline maxLength={1000} />
      {estimate.lines.map(({ name }, index) => (
        <FormField
          // A sent estimate keeps its lines in their places.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above
          key={index}
          of={form}
          name={String(index)}
          label={`${index + 1}. ${name}`}
          placeholder="Замечание к строке"
          maxLength={500}
        />
      ))}
    </Form>
  );
}

/**
 * Both the form and the change belong to the parent: the change has to finish its work even after
 * this component is gone.
 */
interface RejectProps {
  forms: SectionForms;
  change: Change<string>;
}

/**
 * A reason that is too short gives a null body, so there is nothing to send, and `lacks` names
 * what is missing. Both rely on `tooShort`; the length of 3 matches the least that the rejection
 * schema accepts after trimming.
 */
function Reject({ forms: { reason: form }, change }: RejectProps) {
  return (
    <Form
      of={form}
      body={({ reason }) => (tooShort(reason) ? null : reason.trim())}
      lacks={({ reason }) => [tooShort(reason, 3, "причина отказа")]}
      change={change}
      save="Отклонить"
    >
      <FormField
        of={form}
        name="reason"
        label="Почему отклоняете — подрядчик увидит"
        multiline
        maxLength={1000}
      />
    </Form>
  );
}
