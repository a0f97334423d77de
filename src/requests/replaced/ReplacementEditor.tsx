/*
 * Shows the units replaced in a repair and, depending on the user's rights, lets them edit the
 * list, link a unit to the work order it was taken from, or start a return to the factory. The
 * editor switches between two views: the form with its draft, and the list with buttons below the
 * units. A unit is known by its index in replacedUnits throughout, so the order must stay the same
 * from the request through the shown list to the body that is sent.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan, useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { formDraftFile } from "@/sync/formDrafts";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useOneOpen } from "@/ui/useOneOpen";
import { replacementReturn } from "@/warranty/queries";
import { EarlierDraft } from "../EarlierDraft";
import { requestDetail } from "../queries";
import { ReplacedUnitsView } from "./ReplacedUnitsView";
import {
  hasSerial,
  returnParams,
  type TypedUnits,
  unitRights,
  unitsChanged,
  unitsOver,
} from "./replacementRules";
import { UnitsForm } from "./UnitsForm";
import { unitsIn } from "./unitQueries";

/** What a repair has taken off the machine and put in its place. */
export function ReplacementEditor({ request }: { request: RequestDetail }) {
  const { replacedUnits = [], photos } = request;
  const { user } = useSession();
  const rights = unitRights(request, user, useCan());
  const [editing, setEditing] = useState(false);
  const transfer = useOneOpen();
  const mayReturn = useCan()("claim:write") && replacedUnits.length > 0;
  // The query runs only for a user who may write claims and a request that has units; otherwise
  // returnable stays unset and returnOf shows no button.
  const { data: returnable } = useQuery({ ...replacementReturn(request.id), enabled: mayReturn });

  // The name contains the user and the request, so drafts of two people or two requests don't mix.
  const draftFile = formDraftFile("replaced-units", user?.id ?? "", request.id);
  // Someone who can't edit sees nothing while the list is empty. This exit has to stay below the
  // hooks, which React needs to run in the same order on every render.
  if (!editing && !rights.edit && replacedUnits.length === 0) return null;
  // What was typed stays, whatever becomes of the request meanwhile.
  if (editing) {
    // The stored draft is laid over the current units before it is compared with the request, so a
    // draft that would change nothing isn't offered as news.
    return (
      <Section title="Замены узлов">
        <EarlierDraft<TypedUnits>
          file={draftFile}
          isNews={(typed) => unitsChanged(unitsOver(typed, replacedUnits), request)}
        >
          {(draft) => (
            <UnitsForm
              request={request}
              photograph={rights.photograph}
              draft={draft}
              draftFile={draftFile}
              close={() => setEditing(false)}
            />
          )}
        </EarlierDraft>
      </Section>
    );
  }
  // Keeps the order and length of replacedUnits, which lets the actions below look a unit up by
  // the index the view hands them. A unit without a matching photo gets null.
  const shown = replacedUnits.map((unit) => ({
    ...unit,
    photoUrl: photos.find(({ id }) => id === unit.photoId)?.url ?? null,
  }));
  // A transfer is offered only for a unit with a serial number that isn't linked to a source yet.
  // Once transferFrom is set, the button and the form both disappear.
  const transferOf = (index: number) => {
    const unit = replacedUnits[index];
    if (!rights.link || !unit || !hasSerial(unit.installedSerial) || unit.transferFrom) return null;
    const key = String(index);
    // The index serves as the key in useOneOpen, so opening the form of one unit closes that of
    // another.
    if (transfer.isOpen(key))
      return <TransferForm request={request} index={index} close={() => transfer.closeOne(key)} />;
    return <PrimaryButton secondary title="Оформить перенос узла" onPress={() => transfer.toggle(key)} />;
  };
  // Besides the right, the server's answer must contain a claim; while it is loading there is no
  // button. The unit's data travels to the claim screen in the route's parameters.
  const returnOf = (index: number) => {
    const unit = replacedUnits[index];
    if (!mayReturn || !returnable?.claim || !unit) return null;
    return (
      <PrimaryButton
        secondary
        title="Оформить возврат заводу"
        onPress={() =>
          router.push(requestScreenPath(request.id, "claim-action", returnParams(unit, index, request)))
        }
      />
    );
  };
  // Either action may be null, so a unit can end up with two buttons, one or none.
  return (
    <Section title="Замены узлов">
      <ReplacedUnitsView
        items={shown}
        actions={(index) => (
          <>
            {returnOf(index)}
            {transferOf(index)}
          </>
        )}
      />
      {rights.edit && (
        <PrimaryButton
          secondary
          title={shown.length > 0 ? "Изменить заменённые узлы" : "Записать замену узла"}
          onPress={() => setEditing(true)}
        />
      )}
    </Section>
  );
}

interface TransferProps {
  request: RequestDetail;
  /** The unit's place in the list. */
  index: number;
  close(): void;
}

/** Links an installed unit to the work order under which it had been removed. */
function TransferForm({ request: { id }, index, close }: TransferProps) {
  // The unit is named in the body by its index alone, so the request's version is sent with it.
  const form = useForm({ sourceNumber: "" });
  const withVersion = useFormVersion(requestDetail(id), unitsIn);
  const link = useChange<string, unknown>({
    send: (sourceNumber) =>
      withVersion((version) =>
        api(at("requests", id, "repair-record", "unit-transfer"), {
          method: "POST",
          body: { index, sourceNumber, version },
        }),
      ),
    // Looks for the result in the request itself: the link has been made once the unit at this
    // index has a transferFrom.
    taken: () => becomes(requestDetail(id), ({ replacedUnits }) => !!replacedUnits?.[index]?.transferFrom),
    refresh: [["requests"], ["equipment"]],
    refused: "here",
    done: close,
  });
  // A number made up of spaces alone gives null in place of a body.
  return (
    <Form
      of={form}
      body={({ sourceNumber }) => (sourceNumber.trim() ? sourceNumber : null)}
      change={link}
      save="Связать снятие и установку"
      cancel={close}
    >
      <FormField of={form} name="sourceNumber" label="Наряд, где сняли узел" maxLength={80} />
    </Form>
  );
}
