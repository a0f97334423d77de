/*
 * Lets the engineer answer one remark with a note, the measurements that the remark asks for and
 * at most one photo. The fields start from the last reply, and replyLacks decides both what is
 * listed as missing and whether saving is enabled. Saving sends a multipart form, and the review
 * list then shows whether the reply got through.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { taken } from "@/core/taken";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { measurementNumber } from "@/model/requests/tolerances";
import { FormField } from "@/ui/FormField";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { acceptanceReviews } from "./queries";
import { lastReply, type Reply, replyFields, replyLacks, showsReply } from "./replyRules";
import { ACCEPTANCE_REVIEW_LIMIT, type AcceptanceRemark, type AcceptanceReviewList } from "./reviews";

interface Props {
  requestId: string;
  reviewId: string;
  remark: AcceptanceRemark;
}

/** Where the engineer says what he has put right. */
export function ReplyForm({ requestId, reviewId, remark }: Props) {
  const form = useForm({ ...lastReply(remark) });
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  // Undefined while nothing is picked.
  const [photo] = photos;
  // Used by the button and by the Missing list alike, so the two cannot disagree. The photo is
  // passed as a flag because it lives outside the form store.
  const lacks = (typed: ReturnType<typeof lastReply>) => replyLacks(remark, typed, !!photo);
  const ready = useRule(form, (typed) => lacks(typed).length === 0);
  const reply = useChange({
    // Without a photo the file part is undefined, and the reply goes out with its fields alone.
    // The address uses the reviewId prop, while the one inside the reply is there for showsReply
    // below.
    send: async ({ fields, photo: picked }: Reply, { key }) => {
      const file = picked && photoPart(picked, "correction.jpg");
      return api<AcceptanceReviewList>(at("requests", requestId, "acceptance-reviews", reviewId, "reply"), {
        method: "PATCH",
        form: await formOf(fields, { file }),
        idempotencyKey: key,
      });
    },
    // The list is accepted as proof only if showsReply finds this reply in it; undefined says that
    // it does not show there.
    taken: (sent) =>
      taken(acceptanceReviews(requestId), (now, before) => (showsReply(now, before, sent) ? now : undefined)),
    refused: ["Ответ не сохранён", "Проверьте связь"],
    // The picked file is needed until the reply is saved, so a refusal leaves it in place for
    // another try.
    done: () => void removeTemporary(photo?.uri),
  });
  // Missing when the remark has no measurement; the label then goes without a unit.
  const unit = remark.measurement?.tolerance.unit;
  return (
    <>
      <FormField
        of={form}
        name="note"
        label="Что исправили"
        multiline
        maxLength={ACCEPTANCE_REVIEW_LIMIT.NOTE}
      />
      {remark.visitEvidence === "MEASUREMENT" && (
        <FormField
          of={form}
          name="visitMeasurement"
          label="Повторный замер с единицей измерения"
          maxLength={100}
        />
      )}
      {remark.requiresRemeasurement && (
        <FormField
          of={form}
          name="remeasurement"
          label={unit ? `Повторный замер, ${unit}` : "Повторный замер"}
          // The decimal pad has no minus.
          keyboardType="numeric"
          error={({ remeasurement }) =>
            remeasurement.trim() && measurementNumber(remeasurement) === null ? "Введите число" : undefined
          }
        />
      )}
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото исправления" />
      <Missing of={form} names={lacks} />
      <PrimaryButton
        secondary
        title="Сохранить ответ"
        busy={reply.busy}
        disabled={!ready}
        onPress={() => reply.run({ reviewId, fields: replyFields(remark, form.get()), photo })}
      />
    </>
  );
}
