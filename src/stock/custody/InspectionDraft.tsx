/*
 * Collects what was found damaged in a return: a quantity and, once that counts as damage, a
 * reason and a photo. Nothing is sent to the stock from here; the entries wait in the shared
 * drafts until CustodyRow accepts the return with them.
 */
import { pickFromLibrary, takePhoto } from "@/media/takePhoto";
import { followUpPartKey } from "@/model/requests/followUpRules";
import { NOT_BELOW_ZERO, numberError } from "@/model/text/decimals";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useRule } from "@/ui/useRule";
import { isDamaged } from "./custodyRules";
import type { CustodyRowProps } from "./useCustodyDrafts";

/**
 * photo.run gets the function itself, not a photo. The titles double as React keys, so they must
 * differ.
 */
const SOURCES = [
  { title: "Снять повреждение", source: takePhoto },
  { title: "Фото из галереи", source: pickFromLibrary },
];

/** What the warehouse finds damaged among returned parts: it goes to quarantine. */
export function InspectionDraft({ row, drafts, photo }: CustodyRowProps) {
  const key = followUpPartKey(row);
  const { inspection, inspected } = drafts;
  const damaged = useRule(inspection, isDamaged);
  // There is one inspection mark for all rows, so a row that doesn't hold it shows just the button
  // that claims it. This return has to stay below useRule, as hooks must run in the same order at
  // each render.
  if (inspected?.row !== key)
    return <PrimaryButton secondary title="Осмотр возврата" onPress={() => drafts.inspect(key)} />;
  return (
    <>
      <FormField
        of={inspection}
        name="damaged"
        label="Повреждено"
        keyboardType="decimal-pad"
        error={(typed) => numberError(typed.damaged, NOT_BELOW_ZERO)}
      />
      {damaged && (
        <>
          <FormField of={inspection} name="reason" label="Причина" maxLength={500} />
          {SOURCES.map(({ title, source }) => (
            <PrimaryButton
              key={title}
              secondary
              title={title}
              busy={photo.busy}
              onPress={() => photo.run({ row: key, source })}
            />
          ))}
          <Lines of={[inspected.photoId && { text: "Фото приложено", kind: "caption" }]} />
          <Missing
            of={inspection}
            names={({ reason }) => [tooShort(reason, 3, "причина"), !inspected.photoId && "фото"]}
          />
        </>
      )}
    </>
  );
}
