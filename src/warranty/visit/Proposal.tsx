/*
 * Collects a start time, the work and the wish for an outside crew, and sends them as a proposal.
 * proposalBody is the single judge of the form: it returns the body to send, or null while
 * something is missing. The button stays on for an incomplete form, so that a press can say what
 * is needed.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { hasKept } from "@/core/taken";
import { formatDateTimeInput } from "@/model/time/dateInput";
import type { WarrantyVisitProposal } from "@/model/warranty/visitBodies";
import { WARRANTY_VISIT_LIMITS } from "@/model/warranty/visitCodes";
import { DateField } from "@/ui/DateField";
import { ErrorText } from "@/ui/ErrorText";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { CrewChoice } from "./CrewChoice";
import { CREW, proposalBody } from "./visitForms";
import { serviceSide, TOUCHED_BY_VISIT } from "./visitSides";

interface Props {
  requestId: string;
  /** When the request is planned for. */
  plannedAt: string | null;
}

/** Proposes a visit to the machine's owner. */
export function Proposal({ requestId, plannedAt }: Props) {
  const { text } = useTheme();
  // Starts from the request's planned time and without an outside crew.
  const form = useForm({ startsAt: formatDateTimeInput(plannedAt), work: "", crew: CREW.no });
  const [wasIncomplete, setWasIncomplete] = useState(false);
  // The message needs both a failed press and a form that is still incomplete. Pressing with no
  // work typed shows it, filling the work in hides it at once, and clearing the field brings it
  // back.
  const isIncomplete = useRule(form, (typed) => !proposalBody(typed)) && wasIncomplete;
  const { path, becomes } = serviceSide(requestId);
  const propose = useChange({
    // The key comes from the change and goes along as the idempotency key, so that a repeated send
    // can be told from a second proposal.
    send: (body: WarrantyVisitProposal, { key }) => api(path, { method: "POST", body, idempotencyKey: key }),
    // Times are compared as instants, since 09:00Z and 12:00+03:00 are one moment but different
    // strings. A withdrawn visit doesn't count, or an earlier attempt with the same time and work
    // would pass for this one.
    taken: ({ startsAt, ...proposal }) =>
      becomes(
        (visit) =>
          !visit.withdrawnAt &&
          Date.parse(visit.startsAt) === Date.parse(startsAt) &&
          hasKept(visit, proposal),
      ),
    refresh: TOUCHED_BY_VISIT,
    refused: "here",
  });
  const send = () => {
    const body = proposalBody(form.get());
    // Set on every press, so a complete form also clears the mark of an earlier failed one.
    setWasIncomplete(!body);
    if (body) propose.run(body);
  };
  return (
    <>
      <Text style={text.secondary}>
        Kalvor направит предложение парку при единственном совпадении марки и заводского номера.
      </Text>
      <DateField withTime of={form} name="startsAt" label="Начало выезда" />
      <FormField
        of={form}
        name="work"
        label="Объём работ"
        multiline
        maxLength={WARRANTY_VISIT_LIMITS.TEXT_MAX}
      />
      <CrewChoice of={form} label="Запросить внешнюю бригаду" />
      {isIncomplete ? <ErrorText text="Укажите время выезда и объём работ." /> : <Failure of={[propose]} />}
      <PrimaryButton title="Предложить выезд парку" busy={propose.busy} onPress={send} />
    </>
  );
}
