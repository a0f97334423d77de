/*
 * Takes down what is wrong with one order line: the kind, the number of pieces, the reason and a
 * photo. The three typed values sit in the caller's form under names that receiptFields derives
 * from the line id, so many lines can share one form. The photo is held by the caller outside the
 * form and changes through attach.
 */
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { RECEIPT_DISCREPANCY_CHOICES } from "@/model/parts/quoteCodes";
import type { PartOrderLine } from "@/model/parts/quoteRecords";
import { numberError } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { Choice } from "@/ui/Choice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { useRule } from "@/ui/useRule";
import { receiptFields } from "./receiptRules";

interface Props {
  of: FormStore;
  line: PartOrderLine;
  photo: PickedPhoto | undefined;
  attach(photo: PickedPhoto | undefined): void;
}

/**
 * The empty value stands for a line without a discrepancy, and so hides the other fields.
 */
const KINDS = [{ value: "", label: "Без отметки" }, ...RECEIPT_DISCREPANCY_CHOICES];

/** What is wrong with the pieces of a line that did not come as ordered. */
export function DiscrepancyFields({ of: form, line: { quoteLineId, article, name }, photo, attach }: Props) {
  const { kind, quantity, reason } = receiptFields(quoteLineId);
  // The form may hold nothing yet under this line's name; that reads as no mark.
  const chosen = useRule(form, (typed) => typed[kind] ?? "");
  return (
    <>
      <Choice
        label={dots(article, name)}
        options={KINDS}
        value={chosen}
        onChange={(value) => {
          // Going back to no mark also empties quantity and reason, as their fields disappear and
          // old values would stay in the form unseen. Changing from one kind to another keeps
          // them.
          form.fill(value ? { [kind]: value } : { [kind]: "", [quantity]: "", [reason]: "" });
          // The form does not hold the photo, so filling it with blanks would leave the photo
          // attached.
          if (!value) attach(undefined);
        }}
      />
      {!!chosen && (
        <>
          <FormField
            of={form}
            name={quantity}
            label="Количество"
            accessibilityLabel={`Расхождение, количество · ${article}`}
            keyboardType="decimal-pad"
            error={(typed) => numberError(typed[quantity], { positive: true, hundredths: true })}
          />
          <FormField
            of={form}
            name={reason}
            label="Причина"
            accessibilityLabel={`Причина · ${article}`}
            maxLength={500}
          />
          <PickedPhotos
            label="Фото расхождения"
            limit={1}
            photos={photo ? [photo] : []}
            onChange={([picked]) => attach(picked)}
          />
        </>
      )}
    </>
  );
}
