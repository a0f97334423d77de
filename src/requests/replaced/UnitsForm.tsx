/*
 * Edits the whole list of a request's replaced units and sends it in one PATCH. Two stores hold
 * what is typed: `form` has the texts, `list` has the rows and the removed units, and `change`
 * reads and writes both together. The start values come from the draft or the request, laid over
 * the current units by `unitsOver`, which also merges in a fresh request when a save is refused. A
 * new photo is uploaded on its own first; the row then holds just its id, which the next save
 * carries.
 */
import { useIsFetching } from "@tanstack/react-query";
import { useState, useSyncExternalStore } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { holds } from "@/core/taken";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import type { ReplacedUnit } from "@/model/requests/replacedUnits";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { REPLACED_UNITS_MAX } from "@/model/requests/unitChecks";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { formStore } from "@/ui/formStore";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { useDraft } from "@/ui/useDraft";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import type { EditDraft } from "../EarlierDraft";
import { requestDetail } from "../queries";
import {
  newRow,
  sentRows,
  type TypedUnits,
  textsOf,
  unitsBody,
  unitsChanged,
  unitsLack,
  unitsOver,
  unitsText,
  withoutRow,
} from "./replacementRules";
import { UnitRowFields } from "./UnitRowFields";
import { unitCheckKey, unitsIn } from "./unitQueries";

interface Props {
  request: RequestDetail;
  /** New nameplate photos may be taken. */
  photograph: boolean;
  /** What an earlier form has left on the phone, in this file. */
  draft: EditDraft<TypedUnits> | null;
  draftFile: string;
  close(): void;
}

/** The request's replaced units, written down and saved as a whole. */
export function UnitsForm({ request, photograph, draft, draftFile, close }: Props) {
  const { id, replacedUnits = [], photos } = request;
  // Worked out once: later renders with a newer request must not overwrite what is typed.
  const [first] = useState(() => firstUnits(draft, replacedUnits));
  const form = useForm(first.texts);
  // Outside React like the texts: a refusal may change them while the user does.
  const [list] = useState(() => formStore({ rows: first.rows, removed: first.removed }));
  const { rows } = useSyncExternalStore(list.subscribe, list.get);
  // By row key. A picked file isn't part of `list`, so the draft doesn't hold it.
  const [picked, setPicked] = useState<Record<number, PickedPhoto | undefined>>({});
  // Fixed at opening, so that it tells which record the typing started from even after the request
  // is read again.
  const [began] = useState(() => unitsIn(request));
  const withVersion = useFormVersion(requestDetail(id), unitsIn, true, began);
  // The rows come from `list` at that moment, not from the last render. Null means there is
  // nothing to keep: a row with neither text nor photo doesn't count.
  const { finish } = useDraft(form, draftFile, (texts) => {
    const typed = { ...list.get(), texts };
    return unitsChanged(typed, request) ? { typed } : null;
  });
  // Closing doesn't wait for the draft to be dealt with. Both a finished save and the cancel
  // button end here.
  const leave = () => {
    void finish();
    close();
  };
  // `to` gets the latest of both stores, so a late answer from the server builds on what has been
  // typed meanwhile.
  const change = (to: (now: TypedUnits) => TypedUnits) => {
    const { texts, ...others } = to({ ...list.get(), texts: form.get() });
    // The fields of a new row read their texts, and the draft listens to them.
    form.fill(texts);
    list.fill(others);
  };

  const save = useChange<{ items: ReplacedUnit[] }, unknown>({
    send: (body) => {
      const path = at("requests", id, "repair-record", "units");
      return withVersion(
        (ifMatch) => api(path, { method: "PATCH", body, ifMatch }),
        unitsText(body.items),
        (fresh) => change((now) => unitsOver(now, fresh.replacedUnits ?? [])),
      );
    },
    // Tells whether the record already has the list that was sent, by trimmed texts, photo ids and
    // transfer numbers.
    taken: ({ items }) =>
      holds(requestDetail(id), ({ replacedUnits: now = [] }) => unitsText(now) === unitsText(items)),
    refresh: [["requests"], ["equipment"]],
    refused: "here",
    done: leave,
  });
  const choosePhoto = (key: number, photoId: string | null) =>
    change(({ rows, ...now }) => ({
      ...now,
      rows: rows.map((row) => (row.key === key ? { ...row, photoId } : row)),
    }));
  const pick = (key: number, photo: PickedPhoto | undefined) =>
    setPicked((now) => ({ ...now, [key]: photo }));
  const upload = useChange({
    // Two different keys: the one in the first argument is the row's, the one in the second goes
    // out as the idempotency key.
    send: async ({ photo }: { key: number; photo: PickedPhoto }, { key }) => {
      const file = photoPart(photo, "unit.jpg");
      // The same kind that `photoIds` lets through, so other rows can choose this photo too once
      // the request is read again.
      const fields = { kind: "WORK", caption: "Шильдик заменённого узла" };
      const form = await formOf(fields, { file });
      return api<{ id: string }>(at("requests", id, "photos"), { form, idempotencyKey: key });
    },
    // Only the answer tells which of the request's photos this one is.
    taken: "onPhone",
    refresh: [requestDetail(id).queryKey],
    refused: "here",
    // Here `key` is the row's. The row takes the server's id before the pick is cleared.
    done: (photo, { key, photo: { uri } }) => {
      void removeTemporary(uri);
      choosePhoto(key, photo.id);
      pick(key, undefined);
    },
  });
  // This key ends before the serial number, so it matches installation checks of any number for
  // this request. Checks of removed units don't hold up the save.
  const checking = useIsFetching({ queryKey: unitCheckKey(id, "INSTALLATION") }) > 0;
  const isNamed = useRule(form, (typed) => unitsBody(rows, typed) !== null);

  const add = () =>
    change(({ rows, texts, ...now }) => {
      const row = newRow(rows);
      // `withoutRow` leaves texts behind, and a freed key can come back: with rows 0 and 1,
      // removing 1 and adding gives 1 again. The empty texts of the new row overwrite the old
      // ones.
      return { ...now, rows: [...rows, row], texts: { ...texts, ...textsOf(row) } };
    });
  const submit = () => {
    const body = unitsBody(rows, form.get());
    if (!body) return;
    // Noted before sending, since the answer may get lost. If `aa` became `a2` and the save did
    // arrive, the next merge knows `a2` as this row and not as a colleague's new unit.
    change((now) => ({ ...now, rows: sentRows(now.rows, now.texts) }));
    save.run(body);
  };
  const photoIds = photos.filter(({ kind }) => kind === "WORK").map((photo) => photo.id);
  return (
    <>
      <Entries of={rows} by={(row) => row.key}>
        {(row, place) => (
          <UnitRowFields
            requestId={id}
            form={form}
            row={row}
            place={place}
            photoIds={photoIds}
            choosePhoto={(photoId) => choosePhoto(row.key, photoId)}
            newPhoto={
              photograph
                ? {
                    picked: picked[row.key],
                    pick: (photo) => pick(row.key, photo),
                    upload: (photo) => upload.run({ key: row.key, photo }),
                  }
                : undefined
            }
            uploading={upload.busy}
            remove={() => {
              change((now) => withoutRow(now, row));
              // A new row may get the key of the one just removed, and would otherwise show its
              // photo.
              setPicked({});
            }}
          />
        )}
      </Entries>
      <PrimaryButton
        secondary
        title="Добавить узел"
        disabled={upload.busy || rows.length >= REPLACED_UNITS_MAX}
        onPress={add}
      />
      <Failure of={[save, upload]} />
      <Missing of={form} names={(typed) => unitsLack(rows, typed)} />
      <PrimaryButton
        title="Сохранить замены"
        // What is known of a number may still change it.
        busy={save.busy || (checking && isNamed)}
        disabled={upload.busy || !isNamed}
        onPress={submit}
      />
      <PrimaryButton secondary title="Отмена" disabled={upload.busy || save.busy} onPress={leave} />
    </>
  );
}

function firstUnits(draft: EditDraft<TypedUnits> | null, units: readonly ReplacedUnit[]): TypedUnits {
  // Units added to the record since the draft was kept join it, and untouched ones follow the
  // record.
  if (draft) return unitsOver(draft.typed, units);
  // The first unit of a request is begun at once.
  const rows = units.length > 0 ? [] : [newRow([])];
  // With no rows, each saved unit gets its own, with keys from 0. The blank row has no `unit`, so
  // it counts as the user's own and stays.
  return unitsOver({ rows, texts: Object.assign({}, ...rows.map(textsOf)) }, units);
}
