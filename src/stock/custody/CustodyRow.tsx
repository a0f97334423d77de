/*
 * Shows one row of parts in custody with the actions offered on it, and opens the drafts for a
 * discrepancy or an inspection. The typed quantities and the marks for the disputed and the
 * inspected row are shared through drafts and told apart by followUpPartKey. A press on an action
 * reads the forms at that moment and runs the change with partOf(row) as its base.
 */
import { at } from "@/core/at";
import { openFile } from "@/media/documents";
import type { StockCustodyRow } from "@/model/parts/requestStockBodies";
import { STOCK_CUSTODY_ACTION_LABELS } from "@/model/parts/stockCodes";
import { followUpPartKey } from "@/model/requests/followUpRules";
import { parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useRule } from "@/ui/useRule";
import {
  canDispute,
  inspectionFrom,
  isInspected,
  mayMove,
  offeredActions,
  type PlainAction,
  partOf,
  quantityErrorOf,
  rowLines,
} from "./custodyRules";
import { DiscrepancyDraft } from "./DiscrepancyDraft";
import { InspectionDraft } from "./InspectionDraft";
import type { CustodyRowProps } from "./useCustodyDrafts";

/** One part from one warehouse, and what its reader may do with it. */
export function CustodyRow(props: CustodyRowProps) {
  const { row, isVisit, drafts, change } = props;
  const key = followUpPartKey(row);
  const actions = offeredActions(row);
  // The mark alone isn't enough: once the row can no longer be disputed, the draft gives way to
  // the plain actions. The two never show together, since both edit the quantity under the same
  // key.
  const isDisputed = drafts.disputed === key && canDispute(row);
  // InspectionDraft sends nothing itself; the ACCEPT_RETURN button further down takes its entries
  // along.
  return (
    <>
      <Lines of={rowLines(row, isVisit)} />
      {!!row.actionLimits?.CORRECT_ISSUE && (
        <PrimaryButton
          title={STOCK_CUSTODY_ACTION_LABELS.CORRECT_ISSUE}
          busy={change.busy}
          onPress={() =>
            row.discrepancy &&
            change.run({ ...partOf(row), action: "CORRECT_ISSUE", resolves: row.discrepancy.id })
          }
        />
      )}
      {isVisit && canDispute(row) && !isDisputed && (
        <PrimaryButton secondary title="Сообщить о расхождении" onPress={() => drafts.dispute(key)} />
      )}
      {isDisputed && <DiscrepancyDraft {...props} />}
      <Inspections of={row} />
      {row.canAcceptReturn && <InspectionDraft {...props} />}
      {!isDisputed && actions.length > 0 && (
        <>
          <FormField
            of={drafts.quantities}
            name={key}
            label={`Количество, ${row.unit}`}
            placeholder="Всё"
            keyboardType="decimal-pad"
            error={(typed) => quantityErrorOf(row, actions, typed[key] ?? "")}
          />
          {actions.map((action) => (
            <ActionButton key={action} action={action} {...props} />
          ))}
        </>
      )}
    </>
  );
}

/**
 * The buttons of a row share one quantity field, so each judges the same text for its own action
 * through mayMove. One may be disabled while its neighbour is not.
 */
function ActionButton({ action, row, drafts, change, photo }: CustodyRowProps & { action: PlainAction }) {
  const { quantities, inspection, inspected } = drafts;
  const key = followUpPartKey(row);
  // Only taking in a return carries an inspection, and only if the draft was opened for this row.
  // In other cases null keeps a half-filled draft from blocking the button or being sent.
  const draft = action === "ACCEPT_RETURN" && inspected?.row === key ? inspected : null;
  const fits = useRule(quantities, (typed) => mayMove(row, action, typed[key] ?? ""));
  // The photo's id is kept beside the form, not in it, so it is passed in separately. Without a
  // draft there is nothing to complete.
  const complete = useRule(inspection, (typed) => !draft || isInspected(typed, draft.photoId));
  return (
    <PrimaryButton
      secondary
      title={STOCK_CUSTODY_ACTION_LABELS[action]}
      disabled={!fits || !complete || change.busy || photo.busy}
      onPress={() => {
        // A null here leaves the quantity out of the body altogether. The test is against null, so
        // a 0 would not be dropped as if nothing had been typed.
        const quantity = parseDecimal(quantities.get()[key] ?? "");
        const found = draft && inspectionFrom(inspection.get(), draft.photoId);
        change.run({
          ...partOf(row),
          action,
          ...(quantity !== null && { quantity }),
          ...(found && { inspection: found }),
        });
      }}
    />
  );
}

/** What went to quarantine when returns were taken in. */
function Inspections({ of: { events, unit } }: { of: StockCustodyRow }) {
  // Events without an inspection show nothing. For the others, time and photo together make the
  // key, as neither is taken to be unique alone.
  return events.map(({ at: time, inspection }) => {
    if (!inspection) return null;
    const { damaged, reason, photoId } = inspection;
    return (
      <Lines
        key={`${time}/${photoId}`}
        of={[
          {
            text: dots(`Отправлено в карантин ${formatNumber(damaged)} ${unit}`, reason),
            kind: "caption",
          },
          {
            text: "Фото осмотра",
            // The full path is put together here, with the API prefix in front, whereas calls
            // through api pass the result of at by itself.
            press: () =>
              openFile(`/api/v1${at("archive-files", photoId, "file")}`, {
                name: "Осмотр возврата.jpg",
                mime: "image/jpeg",
              }),
          },
        ]}
      />
    );
  });
}
