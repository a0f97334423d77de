/*
 * Lists the machines the operator drives in place of his own and lets him confirm the next step of
 * each. A row's action picks the button's title, the wording of the period and the phase that the
 * form sends. Each Substitution keeps its own open flag, typed text and photos, and lends them to
 * SubstitutionForm while that is open.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { PickedPhoto } from "@/media/takePhoto";
import { dots } from "@/model/text/texts";
import { formatDate, formatDateTime } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useForm } from "@/ui/useForm";
import { useMinute } from "@/ui/useMinute";
import type { SubstitutionRow } from "../operatorRecords";
import { operatorSubstitutions } from "../queries";
import { SubstitutionForm } from "./SubstitutionForm";

/** Machines that the operator takes over while his own stands, and gives back. */
export function OperatorSubstitutions() {
  const substitutions = useQuery(operatorSubstitutions());
  // The whole block, title included, stays away while there are no rows, be it before the first
  // data or for an empty list.
  if (!substitutions.data?.length) return null;
  // A row is told apart by id and action together, so the same substitution counts as another
  // entry once its action turns from RECEIVE to RETURN.
  return (
    <Loaded of={substitutions} title="Подменные машины" failed={({ message }) => message}>
      {(rows) => (
        <Entries of={rows} by={(row) => `${row.id} ${row.action}`}>
          {(row) => <Substitution row={row} />}
        </Entries>
      )}
    </Loaded>
  );
}

const CONFIRM = { RECEIVE: "Подтвердить получение", RETURN: "Подтвердить возврат" } as const;

function Substitution({ row }: { row: SubstitutionRow }) {
  const { id, action, equipment, original, site, startsAt, endsAt } = row;
  const [open, setOpen] = useState(false);
  // What was typed stays when the form is closed.
  const form = useForm({ engineHours: "", condition: "" });
  // Held here and not in SubstitutionForm, which is unmounted on closing and would lose them.
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  // A step that only a newer version knows is not offered.
  const confirm = action && CONFIRM[action];
  const now = useMinute();
  // Only softens the button, never blocks it. With a return due on the 20th at 18:00, the button
  // is secondary on the 19th and primary from the start of the 20th.
  const isEarly = action === "RETURN" && now < new Date(endsAt) && formatDate(now) !== formatDate(endsAt);
  const period =
    action === "RETURN"
      ? `Вернуть до ${formatDateTime(endsAt)}`
      : `${formatDateTime(startsAt)} — ${formatDateTime(endsAt)}`;
  return (
    <>
      <Lines of={[dots(`${equipment} вместо ${original}`, site), { text: period, kind: "secondary" }]} />
      {confirm && !open && (
        <PrimaryButton secondary={isEarly} title={confirm} onPress={() => setOpen(true)} />
      )}
      {confirm && open && (
        <SubstitutionForm
          id={id}
          phase={action}
          save={confirm}
          form={form}
          photos={photos}
          setPhotos={setPhotos}
          close={() => setOpen(false)}
        />
      )}
    </>
  );
}
