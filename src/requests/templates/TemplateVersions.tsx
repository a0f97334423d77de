/*
 * Shows the template copies of one request and lets the user compare a copy with a newer version
 * and put that version on the request. The entries come from the `workTypes` passed in, while the
 * change goes through the request's detail query, which supplies the version to match and is where
 * the result is looked for. Comparing comes first: the button that applies a version is drawn only
 * inside an opened comparison, and a finished change closes it.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { RequestDetail, RequestWorkType } from "@/model/requests/requestDetail";
import { templateVersionChanges } from "@/model/templates/templates";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useFormVersion } from "@/ui/useFormVersion";
import { useOneOpen } from "@/ui/useOneOpen";
import { requestDetail } from "../queries";
import { TemplatePilot } from "./TemplatePilot";
import { TemplateResults } from "./TemplateResults";

interface Props {
  request: Pick<RequestDetail, "id" | "workTypes">;
  /** The user may see how repairs went. */
  showResults: boolean;
}

/** The copies of templates that a request was made with, and what has become of the templates since. */
export function TemplateVersions({ request: { id, workTypes }, showResults }: Props) {
  const comparison = useOneOpen();
  // The `updatedAt` of the request's detail is the version. `withVersion` hands it to `send` as
  // `ifMatch`, so the PATCH is tied to the state of the request that was read.
  const withVersion = useFormVersion(
    requestDetail(id),
    (read) => ({ version: read.updatedAt, sent: read.workTypes }),
    false,
  );
  const apply = useChange<{ workTypeId: string; version: number }, unknown>({
    send: (body) =>
      withVersion((ifMatch) =>
        api(at("requests", id, "template-version"), { method: "PATCH", body, ifMatch }),
      ),
    // Both the id and the version must match. After sending version 3 for a copy that stands at 2,
    // the request counts as changed only once that same work type is there with version 3.
    taken: ({ workTypeId, version }) =>
      becomes(requestDetail(id), (read) =>
        read.workTypes.some((template) => template.id === workTypeId && template.version === version),
      ),
    refresh: [["requests"]],
    refused: "here",
    // The id comes from the change that was sent, not from whatever entry is open when the answer
    // arrives.
    done: (_, { workTypeId }) => comparison.closeOne(workTypeId),
  });
  // This return has to stay below the hooks: React needs the same hooks in the same order on each
  // render, also when the list goes from empty to filled.
  if (workTypes.length === 0) return null;
  return (
    <Section title="Версии шаблонов">
      <Entries of={workTypes}>
        {(template) => {
          // Without `latest` there is nothing to compare with, and the entry shows neither the
          // compare button nor the changes.
          const { latest } = template;
          const isCompared = comparison.isOpen(template.id);
          return (
            <>
              <Lines of={templateLines(template)} />
              {template.pilot && <TemplatePilot template={template} pilot={template.pilot} requestId={id} />}
              {showResults && <TemplateResults id={template.id} />}
              {latest && (
                <PrimaryButton
                  secondary
                  title={isCompared ? "Свернуть сравнение" : `Сравнить с версией ${latest.version}`}
                  onPress={() => comparison.toggle(template.id)}
                />
              )}
              {latest && isCompared && (
                <>
                  <Lines
                    of={templateVersionChanges(template, latest).map(({ label, before, after }) =>
                      dots(label, `было ${before || "—"}`, `станет ${after || "—"}`),
                    )}
                  />
                  <PrimaryButton
                    title={`Применить версию ${latest.version}`}
                    busy={apply.busy}
                    onPress={() => apply.run({ workTypeId: template.id, version: latest.version })}
                  />
                </>
              )}
            </>
          );
        }}
      </Entries>
      <Failure of={[apply]} />
    </Section>
  );
}

/**
 * A copy without a version reads as version 1, and one without parts leaves `false` as its second
 * line. The defaults cover a missing field, not a null one.
 */
function templateLines({ name, version = 1, parts = [] }: RequestWorkType) {
  const list = parts.map((part) => `${part.name} (${part.quantity} ${part.unit})`).join(", ");
  return [
    `${name} · версия ${version}`,
    parts.length > 0 && { text: `Запчасти по шаблону · ${list}`, kind: "secondary" as const },
  ];
}
