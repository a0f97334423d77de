import { useQuery } from "@tanstack/react-query";
import { type ReactNode, useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept, holds } from "@/core/taken";
import { normalizeDiagnosticCode } from "@/model/requests/diagnostics";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { Typed } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { requestDetail } from "../queries";

interface Props {
  /** The request's. */
  id: string;
  value: NonNullable<RequestDetail["diagnostics"]>;
}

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
            path={at("requests", id, "diagnostics")}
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
            path={at("requests", id, "diagnostic-resolution")}
            save="Подтвердить причину"
            close={close}
          />
        )}
      </Half>
    </Section>
  );
}

interface HalfProps {
  lines: readonly (string | null | undefined)[];
  /** The button that opens the form, for those who may. */
  edit: string | false | undefined;
  children(close: () => void): ReactNode;
}

/** Shows its lines, or the form that changes them. */
function Half({ lines, edit, children }: HalfProps) {
  const [editing, setEditing] = useState(false);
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
  storedIn(
    diagnostics: RequestDetail["diagnostics"],
  ): Readonly<Record<Name, string | null>> | null | undefined;
  method: string;
  path: string;
  save: string;
  close(): void;
}

function HalfForm<Name extends string>(props: FormProps<Name>) {
  const { fields, requestId, storedIn, method, path, save, close } = props;
  const request = requestDetail(requestId);
  const textsIn = (read: RequestDetail | undefined) => {
    const stored = storedIn(read?.diagnostics);
    return Object.fromEntries(fields.map(({ name }) => [name, stored?.[name] ?? ""])) as Record<Name, string>;
  };
  const form = useForm(textsIn(useQuery({ ...request, enabled: false }).data));
  const withVersion = useFormVersion(request, (read) => ({ version: read.updatedAt, sent: textsIn(read) }));
  const change = useChange({
    send: (body: Record<Name, string>) =>
      withVersion((ifMatch) => api(path, { method, body, ifMatch }), body),
    taken: (body) => holds(request, (read) => hasKept(textsIn(read), body)),
    refresh: [["requests"]],
    refused: "here",
    fields: fields.map(({ name }) => name),
    done: close,
  });
  return (
    <Form of={form} body={keptTexts} change={change} save={save} cancel={close}>
      {fields.map((field) => (
        <FormField key={field.name} of={form} {...field} />
      ))}
    </Form>
  );
}

/** The typed texts as the server keeps them. */
const keptTexts = <Name extends string>(typed: Typed<Name>) =>
  Object.fromEntries(
    Object.entries<string>(typed).map(([name, text]) => [
      name,
      name === "code" ? normalizeDiagnosticCode(text) : text.trim(),
    ]),
  ) as Record<Name, string>;
