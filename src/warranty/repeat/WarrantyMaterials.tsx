/*
 * Lists the files of a case below a checklist of what was asked for, and lets each side act on a
 * file: one accepts or returns it, the other starts to replace a returned one. Each file has its
 * own change and its own return form, so busy and failure stay with that file. A verdict is a PUT
 * on the path of the file, and the case from the source is then searched for this file by id to
 * see what became of it. Starting a replacement is only reported through onReplace; the form for
 * it belongs to the parent.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { openAttached } from "@/media/documents";
import type { WarrantyFileReview } from "@/model/warranty/repeatBodies";
import type { WarrantyMaterialKind } from "@/model/warranty/repeatCodes";
import type { WarrantyMaterialFile } from "@/model/warranty/repeatRecords";
import { isReplaced } from "@/model/warranty/repeatRules";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import type { CaseSource } from "./caseQueries";
import { checklistLines, fileLine, fileVersion } from "./materialRules";
import { useCaseChange } from "./useCaseChange";

interface Props<Data> {
  /** The case's. */
  id: string;
  source: CaseSource<Data>;
  files: readonly WarrantyMaterialFile[];
  /**
   * Undefined when the service has not answered the case. It feeds the checklist alone and is
   * taken out of the props before they go to each file.
   */
  required: readonly WarrantyMaterialKind[] | undefined;
  /** The user may accept and return files. */
  reviewable?: boolean;
  /** Starts to replace a returned file. */
  onReplace?: ((fileId: string) => void) | undefined;
}

/** The customer's files, and how much of what the service has asked for is there. */
export function WarrantyMaterials<Data>({ required, ...props }: Props<Data>) {
  const { files } = props;
  const checklist = checklistLines(required, files);
  return (
    <>
      {checklist.length > 0 && (
        <Lines of={[{ text: "Готовность гарантийного комплекта", kind: "heading" }, ...checklist]} />
      )}
      {files.map((file) => (
        <MaterialFile key={file.id} file={file} {...props} />
      ))}
    </>
  );
}

function MaterialFile<Data>(props: Omit<Props<Data>, "required"> & { file: WarrantyMaterialFile }) {
  const { id, source, file, files, reviewable, onReplace } = props;
  // The return button toggles this, so a second press closes the form without sending. While it is
  // open, the accept button turns secondary and the change counts as typed.
  const [isReturning, setReturning] = useState(false);
  const path = at("requests", "warranty-inbox", id, "materials", file.id);
  // Serves both verdicts, so accepting and returning share one busy state and one failure below
  // the buttons.
  const review = useCaseChange(source, {
    send: (body: WarrantyFileReview, { version }) =>
      api(path + at("review"), { method: "PUT", body, ifMatch: version }),
    // Takes the version from this file and not from the case, so the condition in ifMatch concerns
    // the file under review. It is undefined if the case no longer lists the file.
    versionIn: ({ materials }) => materials.filter((other) => other.id === file.id).map(fileVersion)[0],
    // Null stands both for a file without a review and for one that is gone from the case.
    sent: ({ materials }) => materials.find((other) => other.id === file.id)?.review ?? null,
    // The note is compared trimmed: a return sent with " размыто " counts as shown once the file
    // has the status RETURNED and the note "размыто". Without the trim, a note stored without its
    // outer spaces would look like someone else's.
    shows: ({ materials }, { status, note }) =>
      materials.some(
        (other) =>
          other.id === file.id && other.review?.status === status && other.review.note === note.trim(),
      ),
    isTyped: isReturning,
    done: () => setReturning(false),
  });
  // A replaced file stays in the list and can still be opened, but it can be neither reviewed nor
  // replaced again.
  const isPresent = !isReplaced(file, files);
  return (
    <Group gap="sm">
      <PrimaryButton
        secondary
        title={file.name}
        onPress={() =>
          openAttached({
            path,
            name: file.name,
            mime: file.mimeType,
            title: file.name,
            failed: "Не удалось открыть материал",
          })
        }
      />
      <Lines of={[fileLine(file, files)]} />
      {isPresent && onReplace && file.review?.status === "RETURNED" && (
        <PrimaryButton secondary title="Заменить файл" onPress={() => onReplace(file.id)} />
      )}
      {isPresent && reviewable && (
        <>
          <SideBySide buttons>
            {file.review?.status !== "ACCEPTED" && (
              <PrimaryButton
                secondary={isReturning}
                title="Принять файл"
                busy={review.busy}
                onPress={() => review.run({ status: "ACCEPTED", note: "" })}
              />
            )}
            <PrimaryButton secondary title="Вернуть файл" onPress={() => setReturning(!isReturning)} />
          </SideBySide>
          {isReturning && <ReturnForm note={file.review?.note ?? ""} review={review} />}
        </>
      )}
      <Failure of={[review]} />
    </Group>
  );
}

function ReturnForm({ note, review }: { note: string; review: Change<WarrantyFileReview> }) {
  // A file that already has a note opens with it, so a reason given earlier can be amended.
  const form = useForm({ note });
  // Follows only whether the note is long enough. The text itself is read with form.get() at the
  // press, so this component need not follow each keystroke to send the latest one.
  const isReady = useRule(form, (typed) => !tooShort(typed.note));
  return (
    <>
      <FormField of={form} name="note" label="Причина возврата файла" multiline maxLength={500} />
      <Missing of={form} names={(typed) => [tooShort(typed.note, 3, "причина возврата")]} />
      <PrimaryButton
        title="Подтвердить возврат файла"
        busy={review.busy}
        disabled={!isReady}
        onPress={() => review.run({ status: "RETURNED", note: form.get().note })}
      />
    </>
  );
}
