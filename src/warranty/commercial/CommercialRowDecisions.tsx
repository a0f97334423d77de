/*
 * Takes the factory's answers to the single rows of a commercial claim. The form holds one draft
 * for each row of the work; RowDecision fills a draft, and one save button posts what decidedRows
 * makes of them together with the version of the decisions on screen. A row that has its decision
 * shows it as text and loses its controls. The save counts as taken once the claim's record holds
 * the rows that were sent.
 */
import { useEffect } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import type {
  CommercialRowDecisionInput,
  CommercialWarrantySnapshot,
} from "@/model/warranty/commercialBodies";
import { Choice } from "@/ui/Choice";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { Store } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { Section } from "@/ui/Section";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useRowKeys, useRows } from "@/ui/useRows";
import { useRule } from "@/ui/useRule";
import { touchedOn } from "../claimSide";
import { incomingClaim } from "../queries";
import {
  DECISION_CHOICES,
  type DecisionDraft,
  decidedRows,
  decisionText,
  hasDecisions,
  isUndecided,
  NO_DRAFT,
  openDrafts,
  withoutDecided,
} from "./decisionRules";

interface Props {
  claim: ManufacturerClaim;
  /** The user may decide, and the claim is open. */
  writable: boolean;
}

/** The factory decides on each work and part of a commercial repair by itself. */
export function CommercialRowDecisions({ claim, writable }: Props) {
  // The split lets Decisions call its hooks without conditions: it mounts only when there is work,
  // and a claim without any renders nothing.
  const { commercialWork } = claim;
  return commercialWork && <Decisions claim={claim} work={commercialWork} writable={writable} />;
}

function Decisions({ claim, work, writable }: Props & { work: CommercialWarrantySnapshot }) {
  const { id, commercialDecisions: decisions = [], commercialDecisionVersion: version } = claim;
  // Drafts stand in the order of work.rows, because RowDecision gets its draft through
  // keys[index]. Whatever withoutDecided gives back has to keep that length and order, or a
  // comment would land on another row.
  const form = useRows<DecisionDraft>(work.rows.map((row) => ({ rowId: row.id, ...NO_DRAFT })));
  const keys = useRowKeys(form);
  const hasDrafts = useRule(form, ({ rows }) => openDrafts(rows, decisions).length > 0);
  const save = useChange({
    send: (rows: CommercialRowDecisionInput["rows"]) =>
      api(at("incoming-claims", id, "commercial-rows"), { method: "POST", body: { version, rows } }),
    taken: (rows) =>
      becomes(incomingClaim(id), ({ commercialDecisions = [] }) => hasDecisions(commercialDecisions, rows)),
    refresh: touchedOn({ incoming: true }),
    refused: "here",
  });
  // Without a dependency list this runs after each render, so decisions that come with a newer
  // claim reach the drafts at once. It reads the rows from the form at that moment, which keeps
  // what has been typed since the render.
  useEffect(() => form.fill({ rows: withoutDecided(form.get().rows, decisions) }));
  return (
    <Section
      title="Решения по позициям"
      awaits={writable && work.rows.some(({ id: rowId }) => isUndecided(decisions, rowId))}
    >
      <Entries of={work.rows}>
        {(row, index) => (
          <>
            <Lines of={[row.title, { text: decisionText(decisions, row.id), kind: "secondary" }]} />
            {writable && isUndecided(decisions, row.id) && (
              <RowDecision of={form.row(keys[index]!)} place={index + 1} />
            )}
          </>
        )}
      </Entries>
      {/* Outside the form, which only comes with a decision: that one already lacks its comment. */}
      <Missing
        of={form}
        names={({ rows }) =>
          openDrafts(rows, decisions).map(({ rowId, note }) => {
            // Counted from one, as in the labels of RowDecision: the second row has index 1 and
            // place 2.
            const place = work.rows.findIndex(({ id: known }) => known === rowId) + 1;
            return tooShort(note, 3, `комментарий к позиции ${place}`);
          })
        }
      />
      {writable && hasDrafts ? (
        <Form
          of={form}
          body={({ rows }) => decidedRows(rows, decisions)}
          change={save}
          save="Сохранить решения"
        >
          {null}
        </Form>
      ) : (
        <Failure of={[save]} />
      )}
    </Section>
  );
}

/**
 * Picking another decision fills only that field, so a comment already typed stays. Taking the
 * choice back fills NO_DRAFT, which clears the comment too but leaves the rowId.
 */
function RowDecision({ of: draft, place }: { of: Store<DecisionDraft>; place: number }) {
  const decision = useRule(draft, (row) => row.decision);
  return (
    <>
      <Choice
        marked
        label={`Решение по позиции ${place}`}
        value={decision}
        options={DECISION_CHOICES}
        onChange={(chosen) => draft.fill(chosen ? { decision: chosen } : NO_DRAFT)}
      />
      {decision !== "" && (
        <FormField
          of={draft}
          name="note"
          label={`Комментарий к позиции ${place}`}
          multiline
          maxLength={1500}
        />
      )}
    </>
  );
}
