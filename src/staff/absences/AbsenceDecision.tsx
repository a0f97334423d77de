import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { Absence } from "@/model/staff/absences";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { ABSENCE_REJECT_REASON_MAX } from "../absenceRules";
import { ABSENCE_CHANGED } from "./absenceQueries";
import { openAbsenceReassign, useCanReassign } from "./openAbsenceReassign";

/** Confirms or rejects an absence that an engineer has asked for. */
export function AbsenceDecision({ absence: { id } }: { absence: Pick<Absence, "id"> }) {
  const queries = useQueryClient();
  const canReassign = useCanReassign();
  const [isRejecting, setRejecting] = useState(false);
  const confirm = useChange({
    send: async () => {
      await api(at("absences", id, "confirm"), { method: "POST" });
      // The lists are read again only then: this absence drops out of them.
      if (canReassign) await openAbsenceReassign(queries, id);
    },
    // Also after a refusal: a colleague may have decided already.
    refresh: ABSENCE_CHANGED,
  });
  if (isRejecting) return <Rejection absenceId={id} close={() => setRejecting(false)} />;
  return (
    <SideBySide>
      <PrimaryButton title="Подтвердить" busy={confirm.busy} onPress={confirm.run} />
      <PrimaryButton secondary title="Отклонить" disabled={confirm.busy} onPress={() => setRejecting(true)} />
    </SideBySide>
  );
}

function Rejection({ absenceId, close }: { absenceId: string; close(): void }) {
  const form = useForm({ reason: "" });
  const reject = useChange({
    send: (body: { reason: string | null }) =>
      api(at("absences", absenceId, "reject"), { method: "POST", body }),
    refresh: ABSENCE_CHANGED,
    done: close,
  });
  return (
    <Form
      of={form}
      body={({ reason }) => ({ reason: reason.trim() || null })}
      change={reject}
      save="Отклонить"
      cancel={close}
    >
      <FormField
        of={form}
        name="reason"
        label="Причина — необязательно, придёт инженеру"
        placeholder="Пик сезона, нужен на ТО"
        multiline
        maxLength={ABSENCE_REJECT_REASON_MAX}
      />
    </Form>
  );
}
