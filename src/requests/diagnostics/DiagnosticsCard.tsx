/*
 * Shows a request's diagnostics in two halves, the findings and the confirmed cause, each of which
 * swaps its lines for a form when its button is pressed. The halves share the form code and differ
 * in their fields, the part of the record they read and the endpoint they write to. An open form
 * reads the stored texts from the query cache, lays an earlier draft over them, and saves with the
 * version of the record it was based on. Texts are normalized before they are compared with the
 * record or sent, so stray spaces alone do not count as a change there.
 */
import { useQuery } from "@tanstack/react-query";
import { type ReactNode, useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { hasKept, holds } from "@/core/taken";
import { normalizeDiagnosticCode } from "@/model/requests/diagnostics";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import { formDraftFile } from "@/sync/formDrafts";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { Typed } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useDraft } from "@/ui/useDraft";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { EarlierDraft, type EditDraft } from "../EarlierDraft";
import { requestDetail } from "../queries";

interface Props {
  /** The request's. */
  id: string;
  value: NonNullable<RequestDetail["diagnostics"]>;
}

/**
 * The name does triple duty: it is the key in the form, in the stored record and in the body that
 * is sent, so renaming one changes the request too.
 */
interface FieldRow<Name extends string> {
  name: Name;
  label: string;
  maxLength: number;
  multiline?: boolean;
}

const DATA: FieldRow<"failedUnit" | "symptom" | "code">[] = [
  { name: "failedUnit", label: "Узел", maxLength: 200 },
  { name: "symptom", label: "Симптом", maxLength: 300 },
  { name: "code", label: "Код ошибки", maxLength: 80 },
];
const CAUSE: FieldRow<"checks" | "cause" | "solution">[] = [
  { name: "checks", label: "Что проверили", maxLength: 800, multiline: true },
  { name: "cause", label: "Подтверждённая причина", maxLength: 500, multiline: true },
  { name: "solution", label: "Что помогло", maxLength: 800, multiline: true },
];

/** What was found on the machine, and the cause that was confirmed in the end. */
export function DiagnosticsCard({ id, value }: Props) {
  const { canEdit, canConfirm, resolution } = value;
  return (
    <Section title="Диагностика">
      <Half
        lines={DATA.map(({ name, label }) => value[name] && dots(label, value[name]))}
        edit={canEdit && "Указать данные диагностики"}
      >
        {(close) => (
          <HalfForm
            fields={DATA}
            requestId={id}
            storedIn={(diagnostics) => diagnostics}
            method="PATCH"
            part="diagnostics"
            save="Сохранить диагностику"
            close={close}
          />
        )}
      </Half>
      <Half
        lines={CAUSE.map(({ name, label }) => resolution && `${label} · ${resolution[name]}`)}
        edit={
          canConfirm && (resolution ? "Уточнить подтверждённую причину" : "Записать подтверждённую причину")
        }
      >
        {(close) => (
          <HalfForm
            fields={CAUSE}
            requestId={id}
            storedIn={(diagnostics) => diagnostics?.resolution}
            method="PUT"
            part="diagnostic-resolution"
            save="Подтвердить причину"
            close={close}
          />
        )}
      </Half>
    </Section>
  );
}

interface HalfProps {
  /**
   * A field without a value yields a null, empty or undefined entry here instead of being left
   * out.
   */
  lines: readonly (string | null | undefined)[];
  /** The button that opens the form, for those who may. */
  edit: string | false | undefined;
  children(close: () => void): ReactNode;
}

/** Shows its lines, or the form that changes them. */
function Half({ lines, edit, children }: HalfProps) {
  const [editing, setEditing] = useState(false);
  // The form replaces the lines and is unmounted on closing, so its state starts afresh the next
  // time it is opened.
  if (editing) return children(() => setEditing(false));
  return (
    <>
      <Lines of={lines} />
      {edit && <PrimaryButton secondary title={edit} onPress={() => setEditing(true)} />}
    </>
  );
}

interface FormProps<Name extends string> {
  fields: readonly FieldRow<Name>[];
  requestId: string;
  /**
   * Picks the object that holds this half's fields; it may be missing, as the resolution is until
   * a cause has been confirmed.
   */
  storedIn(
    diagnostics: RequestDetail["diagnostics"],
  ): Readonly<Record<Name, string | null>> | null | undefined;
  method: string;
  /** Its name in the path. */
  part: string;
  save: string;
  close(): void;
}

function HalfForm<Name extends string>(props: FormProps<Name>) {
  const { fields, requestId, storedIn, part } = props;
  // A missing record or a null field becomes an empty text, so that stored and typed texts can be
  // compared directly.
  const textsIn = (read: RequestDetail | undefined) => {
    const stored = storedIn(read?.diagnostics);
    return Object.fromEntries(fields.map(({ name }) => [name, stored?.[name] ?? ""])) as Record<Name, string>;
  };
  // With enabled set to false this only watches the cache and starts no fetch of its own, yet the
  // texts still follow the record when something else refreshes it.
  const stored = textsIn(useQuery({ ...requestDetail(requestId), enabled: false }).data);
  // The part is in the key, so the two halves of one request keep separate drafts, and so do two
  // users of one phone.
  const draftFile = formDraftFile(part, useSession().user?.id ?? "", requestId);
  return (
    <EarlierDraft<Partial<Typed<Name>>>
      file={draftFile}
      isNews={(typed) => !hasKept(stored, keptTexts(typed))}
    >
      {(draft) => <HalfFields {...props} {...{ textsIn, stored, draft, draftFile }} />}
    </EarlierDraft>
  );
}

interface FieldsProps<Name extends string> extends FormProps<Name> {
  textsIn(read: RequestDetail): Record<Name, string>;
  /**
   * Derived anew on each render, so it moves when the record does, unlike the texts the form began
   * with.
   */
  stored: Record<Name, string>;
  /** Holds the texts that differ from the stored ones. */
  draft: EditDraft<Partial<Typed<Name>>> | null;
  draftFile: string;
}

function HalfFields<Name extends string>(props: FieldsProps<Name>) {
  const { fields, requestId, method, part, save, close, textsIn, stored, draft, draftFile } = props;
  const request = requestDetail(requestId);
  // Ties updatedAt to the texts read with it, so that the version and the texts always describe
  // the same state of the record.
  const seenIn = (read: RequestDetail) => ({ version: read.updatedAt, sent: textsIn(read) });
  // The draft holds only the changed fields, so the rest open with what is stored now and not with
  // what was stored when the draft was written.
  const form = useForm({ ...stored, ...draft?.typed });
  // Fixed at the first render, or taken from the draft if it has one, as the base for spotting a
  // colleague's edit. Say the field began as "A" and the user typed "B": if the record now says
  // "C", the warning shows "C"; if it says "A" or "B", there is none.
  const [began] = useState(() => (draft?.began?.sent ?? stored) as Record<Name, string>);
  const withVersion = useFormVersion(request, seenIn);
  // Returning null when no text differs from the record leaves nothing to keep. The starting texts
  // are stored beside the typed ones, so a reopened draft can still tell what has changed under
  // it.
  const { finish } = useDraft(form, draftFile, (texts) => {
    const changed = fields.filter(({ name }) => texts[name] !== stored[name]);
    const typed = Object.fromEntries(changed.map(({ name }) => [name, texts[name]]));
    return changed.length > 0 ? { typed, began: { sent: began } } : null;
  });
  // Serves both cancelling and a successful save. The form closes at once, without waiting for
  // finish() to settle.
  const leave = () => {
    void finish();
    close();
  };
  const change = useChange({
    // The body carries all the fields of this half, including the untouched ones, as normalized by
    // keptTexts.
    send: (body: Record<Name, string>) =>
      withVersion((ifMatch) => api(at("requests", requestId, part), { method, body, ifMatch }), body),
    // Compares the body with the record to tell whether the change is already there, for instance
    // when the answer to a save was lost on the way.
    taken: (body) => holds(request, (read) => hasKept(textsIn(read), body)),
    refresh: [["requests"]],
    refused: "here",
    fields: fields.map(({ name }) => name),
    done: leave,
  });
  return (
    <Form of={form} body={keptTexts} change={change} save={save} cancel={leave}>
      {fields.map((field) => (
        <FormField
          key={field.name}
          of={form}
          {...field}
          warning={(typed) => theirs(stored[field.name], began[field.name], keptTexts(typed)[field.name])}
        />
      ))}
    </Form>
  );
}

/** What a colleague has saved under a text that the user has changed, too. An untouched one follows the record. */
const theirs = (now: string, began: string, typed: string) =>
  now !== began && now !== typed ? `Сейчас в заявке: ${now || "пусто"}` : undefined;

/** The typed texts as the server keeps them. */
const keptTexts = <Name extends string>(typed: Partial<Typed<Name>>) =>
  Object.fromEntries(
    Object.entries<string>(typed as Typed<Name>).map(([name, text]) => [
      name,
      name === "code" ? normalizeDiagnosticCode(text) : text.trim(),
    ]),
  ) as Record<Name, string>;
