/*
 * Edits the result of one machine's check and puts it into the phone's queue instead of sending it
 * to the server directly. The texts and the photos are two stores of the same form, so both
 * outlast this component. Saving joins them into one queued entry, then removes the temporary
 * photo and closes the form.
 */
import { useSyncExternalStore } from "react";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { CampaignMachine, CampaignOutcome } from "@/model/fleet/campaigns";
import { AppError } from "@/model/server/errors";
import { dots } from "@/model/text/texts";
import { NOT_KEPT } from "@/sync/actionQueue";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { Typed } from "@/ui/formStore";
import { useChange } from "@/ui/useChange";
import { revisionOf } from "./campaignRules";
import { queueInspection } from "./inspectionOutbox";
import { outcomeOptions, type ResultForm } from "./resultForm";

interface Props {
  campaignId: string;
  machine: CampaignMachine;
  userId: string | undefined;
  form: ResultForm;
  close(): void;
}

/** Writes down what the check of a machine has shown. It waits on the phone until the server has it. */
export function ResultEditor({ campaignId, machine, userId, form, close }: Props) {
  const { texts, photos } = form;
  // The photos are kept outside React, so the subscription is what redraws the editor after a
  // pick.
  const { picked } = useSyncExternalStore(photos.subscribe, photos.get);
  // The picker allows one photo; with none picked this is undefined and the entry is queued
  // without it.
  const [photo] = picked;
  // The revision and the seen result come from form.seen, not from the machine prop. The list may
  // refresh while the user types, and the newer revision would then claim that the user had known
  // a colleague's result.
  const save = useChange({
    send: async ({ outcome, ...typed }: Typed<"outcome" | "note" | "measurement">) => {
      // A queued entry belongs to an account, so without one it fails before anything is written.
      if (!userId) throw new AppError("UNAUTHENTICATED", "Войдите в аккаунт");
      await queueInspection({
        userId,
        campaignId,
        equipmentId: machine.id,
        machine: dots(machine.number, machine.model),
        input: {
          outcome: outcome as CampaignOutcome,
          ...typed,
          expectedRevision: revisionOf(form.seen),
        },
        seen: form.seen.result,
        photo,
      });
    },
    taken: "onPhone",
    refused: ["here", NOT_KEPT],
    // The temporary file goes only after the entry is queued; removed earlier, it would be lacking
    // for another try after a failure. Closing does not wait for the removal.
    done: () => {
      void removeTemporary(photo?.uri);
      close();
    },
  });
  return (
    <Form of={texts} body={(typed) => typed} change={save} save="Сохранить результат" cancel={close}>
      <FormChoice of={texts} name="outcome" label="Результат" options={outcomeOptions(machine)} />
      <FormField of={texts} name="measurement" label="Замер с единицей измерения" maxLength={160} />
      <PickedPhotos
        photos={picked}
        onChange={(picked) => photos.fill({ picked })}
        limit={1}
        label="Фото осмотра"
      />
      <FormField of={texts} name="note" label="Комментарий" multiline maxLength={500} />
    </Form>
  );
}
