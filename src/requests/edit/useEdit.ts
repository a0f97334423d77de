import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { actionErrorMessage } from "@/sync/queueTexts";
import { refusalOf } from "@/ui/changeRules";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { requestDetail } from "../queries";
import { codeOf } from "../steps/refusals";
import { type EditBody, type EditName, editTexts, keptTexts } from "./editRules";

/** The fields under which a refusal can stand. */
const FIELDS: readonly EditName[] = [
  "title",
  "description",
  "plannedAt",
  "plannedHours",
  "reportedEngineHours",
  "contactName",
  "contactPhone",
];

/** The texts of a request's form and their way to the server. */
export function useEdit(request: RequestDetail) {
  const { id } = request;
  const leave = useLeave();
  const current = editTexts(request);
  const form = useForm(current);
  /** What was sent last. */
  const [sent, setSent] = useState(current);
  const withVersion = useFormVersion(requestDetail(id), (read) => ({
    version: read.updatedAt,
    sent: keptTexts(editTexts(read), read),
  }));
  const save = useChange({
    send: (body: EditBody) => {
      setSent(form.get());
      return withVersion(
        (ifMatch) => api<RequestDetail>(at("requests", id), { method: "PATCH", body, ifMatch }),
        keptTexts(form.get(), request),
      );
    },
    taken: () => {
      const kept = keptTexts(form.get(), request);
      return holds(requestDetail(id), (read) => keptTexts(editTexts(read), request) === kept);
    },
    refresh: [["requests"], ["fleet"]],
    done: (saved) => {
      const told = saved.assignedTo ? `. ${saved.assignedTo.fullName} получит уведомление` : "";
      void tell("Сохранено", `Заявка ${saved.number} изменена${told}`);
      leave();
    },
    refused: (failure) => {
      const { message } = refusalOf(failure, FIELDS, "Изменения не сохранены");
      if (message !== null) void tell("Не сохранено", actionErrorMessage(codeOf(failure), message));
      // A colleague has changed what this form would overwrite: it is opened anew on the fresh request.
      if (codeOf(failure) === "STALE_VERSION") leave();
    },
    fields: FIELDS,
  });

  // An error belongs to the text that was refused: editing the field takes it away.
  const untouched = useRule(form, (typed) => FIELDS.filter((name) => typed[name] === sent[name]).join());
  const errors = Object.fromEntries(
    Object.entries(save.fields).filter(([name]) => untouched.split(",").includes(name)),
  );
  return { form, save, errors, leave };
}
