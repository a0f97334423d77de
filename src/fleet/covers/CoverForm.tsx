/*
 * Takes a dispatcher, a branch and a time window, and posts them as a new cover. The typed texts
 * live in a form store that the caller passes in; the functions of coverForm tell what is lacking
 * and build the body. Choosing a dispatcher empties the branch, because the branches on offer
 * leave out his own, and the earlier choice might be just that one.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears } from "@/core/taken";
import type { FleetDispatcherCoverInput } from "@/model/fleet/dispatchBodies";
import { dateTimeError, zoneHint } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import type { FormStore } from "@/ui/formStore";
import { Picker } from "@/ui/Picker";
import { useChange } from "@/ui/useChange";
import { useOneOpen } from "@/ui/useOneOpen";
import { useRule } from "@/ui/useRule";
import { isSameWindow } from "../fieldWork/visit/windowRules";
import { branchesFor, type CoverTexts, coverBody, coverLacks, EMPTY_COVER } from "./coverForm";
import { dispatcherCovers } from "./coverQueries";
import type { FleetDispatcherCoverList } from "./coverRecords";

interface Props {
  covers: FleetDispatcherCoverList;
  form: FormStore<keyof CoverTexts>;
  close(): void;
}

/** Names a dispatcher who covers another branch for a time. */
export function CoverForm({ covers, form, close }: Props) {
  const { dispatchers } = covers;
  // Shared by both pickers, which are told apart by their names.
  const pickers = useOneOpen();
  const dispatcherId = useRule(form, (typed) => typed.dispatcherId);
  const branchName = useRule(form, (typed) => typed.branchName);
  // Undefined while no dispatcher is chosen, so the picker's title falls back to the prompt.
  const nameOf = (chosen: string) => dispatchers.find(({ id }) => id === chosen)?.fullName;
  const create = useChange({
    send: (body: FleetDispatcherCoverInput, { key }) =>
      api(at("fleet", "dispatcher-covers"), { method: "POST", body, idempotencyKey: key }),
    // An entry of the list carries its dispatcher's name but not his id, so the new cover is
    // recognised by branch, full name and window together.
    taken: (body) =>
      appears(
        "cover",
        dispatcherCovers(),
        ({ items }) => items,
        (cover) =>
          cover.branchName === body.branchName &&
          cover.dispatcher === nameOf(body.dispatcherId) &&
          isSameWindow(cover, body),
      ),
    refused: "here",
    // The store outlasts this form: if it were not emptied, the saved cover would still be filled
    // in at the next opening.
    done: () => {
      form.fill(EMPTY_COVER);
      close();
    },
  });
  return (
    <Form of={form} body={coverBody} lacks={coverLacks} change={create} save="Сохранить замещение">
      <Picker
        of={pickers}
        name="dispatcher"
        title={nameOf(dispatcherId) ?? "Выберите диспетчера"}
        options={dispatchers.map(({ id, fullName }) => ({ value: id, label: fullName }))}
        choose={(id) => form.fill({ dispatcherId: id, branchName: "" })}
      />
      <Picker
        of={pickers}
        name="branch"
        title={branchName || "Выберите филиал"}
        options={branchesFor(dispatcherId, covers).map((name) => ({ value: name, label: name }))}
        choose={(name) => form.fill({ branchName: name })}
      />
      <DateField
        withTime
        of={form}
        name="startsAt"
        label={`Начало замещения${zoneHint()}`}
        error={({ startsAt }) => dateTimeError(startsAt)}
      />
      <DateField
        withTime
        of={form}
        name="endsAt"
        label={`Окончание замещения${zoneHint()}`}
        error={({ endsAt }) => dateTimeError(endsAt)}
      />
    </Form>
  );
}
