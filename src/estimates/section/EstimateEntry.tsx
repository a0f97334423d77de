/*
 * Renders one estimate of a request from top to bottom: head lines, the revision form or the
 * button that opens it, terms, works, the comparison with the preceding version, closing lines and
 * the decision. The wording of the lines comes from sectionRules. Which panel is unfolded is held
 * by the parent in `forms` and looked up by estimate id, so entries share that state and keep none
 * of their own.
 */
import type { FormStore } from "@/ui/formStore";
import { Indented } from "@/ui/Indented";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import type { useOneOpen } from "@/ui/useOneOpen";
import type { Estimate } from "../estimateRecords";
import { Decision } from "./Decision";
import { ReviseOption } from "./ReviseOption";
import {
  changeLines,
  type EstimateAccess,
  endLines,
  headLines,
  termLines,
  versionLines,
  workLines,
} from "./sectionRules";

type OneOpen = ReturnType<typeof useOneOpen>;

/** What is open in the section: of each kind one at a time. */
export interface SectionForms {
  previous: OneOpen;
  refresh: OneOpen;
  revision: OneOpen;
  rejection: OneOpen;
  reason: FormStore<"reason">;
}

export interface EstimateProps {
  requestId: string;
  estimate: Estimate;
  access: EstimateAccess;
  /** The sum up to which the company's dispatchers approve. */
  limit: number | null | undefined;
  forms: SectionForms;
}

export function EstimateEntry(props: EstimateProps & { previous: Estimate | undefined }) {
  const { requestId, estimate, previous, access, forms } = props;
  const { id, status, option, refreshRequestedAt } = estimate;
  // All four conditions are needed: a priced option, still SENT, sent back by the customer, and a
  // user who may compose. Once one of them fails, the form goes too, even if `forms.revision`
  // still holds this id as open.
  const awaitsRevision = !!option && status === "SENT" && !!refreshRequestedAt && access.mayCompose;
  return (
    <>
      <Lines of={headLines(estimate)} />
      {awaitsRevision &&
        (forms.revision.isOpen(id) ? (
          <ReviseOption requestId={requestId} estimate={estimate} close={() => forms.revision.closeOne(id)} />
        ) : (
          <PrimaryButton secondary title="Доработать вариант" onPress={() => forms.revision.toggle(id)} />
        ))}
      <Lines of={termLines(estimate)} />
      <Lines of={workLines(estimate)} />
      {previous && <Changes estimate={estimate} previous={previous} open={forms.previous} />}
      <Lines of={endLines(estimate)} />
      <Decision {...props} />
    </>
  );
}

interface ChangesProps {
  estimate: Estimate;
  previous: Estimate;
  open: OneOpen;
}

function Changes({ estimate, previous, open }: ChangesProps) {
  // The key is the id of the newer estimate, although the panel shows the lines of `previous`.
  const isOpen = open.isOpen(estimate.id);
  return (
    <Indented>
      <Lines of={changeLines(previous, estimate)} />
      <PrimaryButton
        secondary
        title={isOpen ? "Скрыть предыдущую версию" : "Открыть предыдущую версию"}
        onPress={() => open.toggle(estimate.id)}
      />
      {isOpen && <Lines of={versionLines(previous)} />}
    </Indented>
  );
}
